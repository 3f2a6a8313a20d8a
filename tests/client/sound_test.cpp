// Music and sounds.
#include <gmock/gmock.h>

#include <algorithm>

#include "app/contract/application_controller.h"
#include "app/contract/audio.h"
#include "app/contract/panel_type.h"
#include "app/contract/panels_manager.h"
#include "data/root/data_root.h"
#include "data/root/graphic_files_cache.h"
#include "framework/services/storage/file_storage.h"
#include "platform/audio/audio.h"
#include "platform/audio/recording_audio.h"
#include "tests/support/application/steady_player.h"

namespace Brannick {
namespace {

Platform::RecordingAudio& Engine() {
  return static_cast<Platform::RecordingAudio&>(Platform::Audio::Current().Engine());
}

TEST(SoundTest, MusicPlaysAndEachTapIsHeard) {
  RunningGame game({.IsVeteran = true});
  ASSERT_TRUE(game.Start());
  EXPECT_TRUE(Engine().IsPlaying("event:/music/intro")) << "the intro plays at the first start";
  for (const PanelType screen : {PanelType::Battle, PanelType::ArenaRanking})
    game.Services()->AudioManager()->NotifyPanelSwitch(screen);
  EXPECT_FALSE(Engine().IsPlaying("event:/music/battle")) << "the battle has ended";
  const auto tap = [&](const char* button) {
    ASSERT_TRUE(game.Driver.RunUntilIdle());
    const double now = game.Runtime.Time().UnscaledTime;
    ASSERT_TRUE(game.Driver.Tap(button)) << game.Driver.Dump();
    const auto& last = Engine().Sounds().back();
    EXPECT_THAT(last.Path, testing::StartsWith("event:/ui/")) << button;
    EXPECT_GE(last.Start, now) << button;
    EXPECT_LT(last.Start - now, 0.06) << button << " must be heard within 60 ms";
  };
  tap("TopMenu/PlayerAvatar/Picture");
  tap("SettingsPanel/Music");
  game.Driver.PressBack();
  tap("BottomMenu/Heroes");
  tap("BottomMenu/Explore");
  EXPECT_EQ(Engine().Volume("vca:/music"), 0) << "the player has switched the music off";
  EXPECT_EQ(Engine().Volume("vca:/effects"), 1);

  game.Services()->ApplicationController()->ReloadGame("", true);
  ASSERT_TRUE(game.RunUntil([&] { return !game.Services(); }));
  Engine().SetVolume("vca:/music", 1);
  ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen));
  EXPECT_EQ(Engine().Volume("vca:/music"), 0) << "the setting survives the restart";
}

TEST(SoundTest, SpendingPlaysASound) {
  SteadyPlayer player({.IsVeteran = true, .SteadyStart = 1'797'422'400});
  for (const char* const button :
       {"BottomMenu/Shop", "Buttons/Daily", "ShopItemSlotGridCollectionItem[0]/Buy"})
    ASSERT_TRUE(player.Tap(button));
  player.Driver.Advance(0.5);  // until the popup has its full size
  const auto heard = [] {
    return std::ranges::count_if(Engine().Sounds(), [](const auto& sound) {
      return sound.Path == "event:/rewards/coins" || sound.Path == "event:/rewards/gems";
    });
  };
  const auto before = heard();
  ASSERT_TRUE(player.Tap("PurchaseConfirmationPopup/Yes"));
  ASSERT_TRUE(player.RunUntilShown(PanelType::RewardsPopup));
  EXPECT_EQ(heard(), before + 1);
}

TEST(SoundTest, ADamagedVoiceFileIsReplacedForTheNextTime) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  const auto voice = game.Services()->DataRoot()->GraphicFilesCache().Convert("combo_5");
  game.Services()->FileStorage()->SaveFile("assets/" + voice.FileName, "damaged");
  for (const size_t heard : {0, 1}) {
    const size_t before = Engine().Sounds().size();
    game.Services()->AudioManager()->PlaySound(voice.ID, nullptr);
    game.Driver.Advance(1);
    EXPECT_EQ(Engine().Sounds().size(), before + heard);
  }
}

}  // namespace
}  // namespace Brannick
