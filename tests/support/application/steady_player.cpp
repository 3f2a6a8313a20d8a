#include "tests/support/application/steady_player.h"

#include <unistd.h>

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_instance.h"
#include "app/contract/panel_type.h"
#include "app/contract/panels_manager.h"
#include "platform/scene/game_object.h"
#include "ui/toolkit/switches/multi_switch.h"

using Brannick::PanelType;

std::filesystem::path SteadyPlayer::FolderFor(std::string_view name) {
  return std::filesystem::path(testing::TempDir()) /
         (std::string(name) + "_" + std::to_string(getpid()));
}

void SteadyPlayer::ChangeAccount(const std::filesystem::path& folder,
                                 const std::function<void(Brannick::Server::Account&)>& change) {
  Brannick::Server::Accounts accounts(folder / "server");
  auto* const account = accounts.FindPlayer([](const auto&) { return true; });
  ASSERT_TRUE(account);
  change(*account);
  accounts.Save(*account);
}

SteadyPlayer::SteadyPlayer(const Options& options) : RunningGame(options) {
  const auto isAsked = [&] { return Driver.IsSeen("PrivacyPolicy/Panel"); };
  const auto isHome = [&] {
    return Services() && Services()->PanelsManager() &&
           Services()->PanelsManager()->IsVisible(PanelType::MainScreen);
  };
  EXPECT_TRUE(RunUntil([&] { return isAsked() || isHome(); }, 600));
  if (isAsked()) static_cast<void>(Driver.Tap("Accept"));
  EXPECT_TRUE(RunUntil(isHome, 600));
  if (!options.IsGreeted) {
    EXPECT_TRUE(CloseAllPopups());
  }
}

PanelType SteadyPlayer::Top() const {
  return Services()->PanelsManager()->GetTopMostPanel()->Type();
}

testing::AssertionResult SteadyPlayer::Tap(const std::string& name) {
  testing::AssertionResult result = testing::AssertionFailure();
  static_cast<void>(Until([&] { return Driver.IsSeen(name); }));
  Driver.Advance(0.3);  // a tap easily misses a moving object
  const auto tapped = Until([&] { return result = Driver.Tap(name); });
  if (!tapped) return result << "\n" << Driver.Dump();
  Driver.Advance(0.5);
  return testing::AssertionSuccess();
}

void SteadyPlayer::ClaimRewards() {
  while (RunUntil([&] { return Top() == PanelType::RewardsPopup; }, 2)) {
    EXPECT_TRUE(Tap("RewardsPopup/Collect"));
  }
}

bool SteadyPlayer::Fight() {
  EXPECT_TRUE(RunUntilShown(PanelType::Battle));
  EXPECT_TRUE(Tap("Foot/Fight"));
  const auto isEnded = [&] {
    return Top() == PanelType::BattleVictory || Top() == PanelType::BestScoreEventVictory ||
           Top() == PanelType::BattleDefeat;
  };
  // Auto battle may be off at the start of a battle.
  const auto isAuto = [&] {
    return Driver.Find("BattlePanel/Auto")->Get<Brannick::Ui::MultiSwitch>()->State() != 0;
  };
  EXPECT_TRUE(RunUntil(
      [&] {
        if (Top() == PanelType::FullDeckPopup) Driver.Tap("FullDeckPopup/Fight");
        if (Top() == PanelType::BattleEventRulesPopup) Driver.PressBack();
        if (Top() == PanelType::NewBattleItemPopup) Driver.Tap("NewBattleItemPopup/Continue");
        if (Top() == PanelType::Battle && !isAuto()) Driver.Tap("BattlePanel/Auto");
        return isEnded();
      },
      1200));
  const bool isWon = Top() != PanelType::BattleDefeat;
  // Popups introduce new heroes before the player can leave.
  EXPECT_TRUE(RunUntil([&] {
    if (Top() == PanelType::NewHeroRewardPopup) Driver.PressBack();
    // The battle panel below has a "Next" button, too.
    const auto& panel = Services()->PanelsManager()->GetTopMostPanel()->PanelBehaviour()->Object();
    if (isEnded()) Driver.Tap(panel.Name() + (isWon ? "/Next" : "/Leave"));
    return !isEnded() && Top() != PanelType::NewHeroRewardPopup && Top() != PanelType::Battle;
  }));
  return isWon;
}
