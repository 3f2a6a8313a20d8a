#include "platform/fields/class_info.h"
#include "platform/ui/ui_component.h"

namespace Brannick::Ui {
namespace {

// The backgrounds of a full screen. `PageGround` is behind its list and has an area for buttons at
// the bottom. `PageSky` is behind its title. `templates/Parts` defines their looks.
class PageGround : public Platform::UiComponent {};
class PageSky : public Platform::UiComponent {};
// The picture that is shown while the game loads, until the first screen appears.
class StartPicture : public Platform::UiComponent {};

const Platform::Registered<PageGround, PageSky, StartPicture> registered;

}  // namespace
}  // namespace Brannick::Ui
