#include "platform/fields/class_info.h"
#include "platform/ui/ui_component.h"

namespace Brannick::Ui {
namespace {

// What lies behind the list of a full screen, with a foot for its buttons, and behind its title.
// Part files have their looks.
class PageGround : public Platform::UiComponent {};
class PageSky : public Platform::UiComponent {};
// What the game shows while it loads, until its first screen has come out of it.
class StartPicture : public Platform::UiComponent {};

const Platform::Registered<PageGround, PageSky, StartPicture> registered;

}  // namespace
}  // namespace Brannick::Ui
