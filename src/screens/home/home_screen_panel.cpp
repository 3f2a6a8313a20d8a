#include "screens/home/home_screen_panel.h"

#include "app/contract/screen_place.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<HomeScreenPanel> registered;
const PlacedOn<HomeScreenPanel> placed("HomeTab");

}  // namespace
}  // namespace Brannick::Ui
