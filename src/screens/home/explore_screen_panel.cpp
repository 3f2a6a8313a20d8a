#include "screens/home/explore_screen_panel.h"

#include "app/contract/screen_place.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<ExploreScreenPanel> registered;
const PlacedOn<ExploreScreenPanel> placed("ExploreTab");

}  // namespace
}  // namespace Brannick::Ui
