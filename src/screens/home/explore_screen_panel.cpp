#include "app/contract/main_screen.h"
#include "app/contract/screen_place.h"
#include "platform/fields/class_info.h"

namespace Brannick::Ui {
namespace {

// The tab that leads to tower, portal, arena and missions. Other files can put components on two of
// its cards, into the places "ExploreTower" and "ExplorePortal".
class ExploreScreenPanel : public MainScreenTab {};

const Platform::Registered<ExploreScreenPanel> registered;
const PlacedOn<ExploreScreenPanel> placed("ExploreTab");

}  // namespace
}  // namespace Brannick::Ui
