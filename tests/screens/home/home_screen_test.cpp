#include <gmock/gmock.h>

#include "app/contract/main_screen.h"
#include "app/contract/screen_place.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "tests/support/app/screen_test.h"

namespace Brannick::Ui {
namespace {

// The home tab knows nothing of it.
class FriendsTestButton : public SceneObject {
 public:
  void OpenFriends() { Open(PanelType::FriendsList); }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields.Press("OpenFriends", &FriendsTestButton::OpenFriends);
  }
};
const Platform::Registered<FriendsTestButton> registered;
const PlacedOn<FriendsTestButton> placed("HomeRight");

class HomeScreenTest : public ScreenTest {};

TEST_F(HomeScreenTest, TheTopMenuFollowsThePlayer) {
  LogIn("{Id: 1, Name: \"Mira\"}");
  Driver.Step(2);
  EXPECT_EQ(Driver.TextOf("TopMenu/PlayerAvatar"), "Mira");
  ASSERT_TRUE(Driver.Tap("HomeScreenPanel/Right/MailBox"));
  Driver.Step(2);
  EXPECT_TRUE(Screens().IsVisible(PanelType::MailBox));
  Driver.PressBack();
  Driver.Step(2);
  ASSERT_TRUE(Driver.Tap("TopMenu/AddGems"));
  ASSERT_TRUE(Driver.RunUntilIdle());
  const auto mainScreen = Screens().GetVisiblePanelByType(PanelType::MainScreen);
  EXPECT_EQ(mainScreen->PanelBehaviour()->CurrentTab(), MainScreenType::Shop);
}

TEST_F(HomeScreenTest, OthersPutTheirButtonsThere) {
  Driver.Picture("home.png");
  ASSERT_TRUE(Driver.Tap("HomeScreenPanel/Offers/FriendsTestButton")) << Driver.Dump();
  Driver.Step(2);
  EXPECT_TRUE(Screens().IsVisible(PanelType::FriendsList));
}

TEST_F(HomeScreenTest, TheExploreTabLeadsToEachPlace) {
  const std::pair<std::string, PanelType> ways[] = {{"Tower", PanelType::TowerPanel},
                                                    {"Portal", PanelType::Portal},
                                                    {"Arena", PanelType::ArenaRanking},
                                                    {"Missions", PanelType::Missions}};
  LogIn("{Id: 1, NoCampaign: 30}");
  for (const auto& [name, screen] : ways) {
    Open(MainScreenTabToOpenSetupConfig{MainScreenType::Explore});
    Driver.Picture("explore.png");
    ASSERT_TRUE(Driver.Tap("ExploreScreenPanel/" + name)) << Driver.Dump();
    Driver.Step(2);
    EXPECT_TRUE(Screens().IsVisible(screen)) << name;
  }
}

}  // namespace
}  // namespace Brannick::Ui
