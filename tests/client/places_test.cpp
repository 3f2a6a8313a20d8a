#include <set>

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_instance.h"
#include "app/contract/panel_type.h"
#include "app/contract/screen_place.h"
#include "platform/scene/game_object.h"
#include "tests/support/application/running_game.h"

namespace Brannick {
namespace {

// Parts of a screen, such as buttons, name the place where they belong. A wrong name would hide a
// button without any error.
TEST(PlacesTest, TheMainScreenHasAllPlacesThatPartsName) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  const auto main = game.Services()->PanelsManager()->GetVisiblePanelByType(PanelType::MainScreen);
  std::set<std::string> places;
  for (const auto* const place :
       main->PanelBehaviour()->Object().GetAllInChildren<ScreenPlace>(true))
    places.insert(place->Name());
  for (const ScreenPlace::Part& part : ScreenPlace::Parts()) {
    EXPECT_TRUE(places.contains(std::string(part.Place)))
        << part.Class->Name() << " needs the place " << part.Place;
  }
}

}  // namespace
}  // namespace Brannick
