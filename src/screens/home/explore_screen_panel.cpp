#include "app/contract/main_screen.h"
#include "app/contract/screen_place.h"
#include "platform/fields/class_info.h"

namespace Brannick::Ui {
namespace {

// The tab from which the player sets out to tower, portal, arena and missions. Two of its cards
// have a place for what others show on them: "ExploreTower" and "ExplorePortal".
class ExploreScreenPanel : public MainScreenTab {};

const Platform::Registered<ExploreScreenPanel> registered;
const PlacedOn<ExploreScreenPanel> placed("ExploreTab");

}  // namespace
}  // namespace Brannick::Ui
