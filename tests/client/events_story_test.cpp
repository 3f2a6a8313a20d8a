// Each event is played from its first point to its last reward, by tapping alone.
#include <gtest/gtest.h>

#include "app/contract/panels_manager.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "model/events/collect_heroes_event.h"
#include "model/events/events.h"
#include "model/events/events_progress.h"
#include "model/events/fight_events.h"
#include "model/events/milestones.h"
#include "model/events/summon_event.h"
#include "model/player/player_records.h"
#include "screens/events/battle_event_score_animation.h"
#include "tests/support/application/steady_player.h"
#include "ui/cards/screens.h"

namespace Brannick::Ui {
namespace {

constexpr int64_t kWednesday = 1'797'422'400;  // at noon
constexpr int64_t kDay = 24 * 3600;

template <class Kind>
std::shared_ptr<Kind> OpenEvent(SteadyPlayer& player) {
  const auto& services = *player.Services();
  for (const auto& event :
       services.DataRoot()->EventsCache().GetAllActive(services.ProjectedServerTime())) {
    const auto data = std::dynamic_pointer_cast<Kind>(event->Data());
    if (!data || data->IsNewbie()) continue;
    services.PanelsManager()->Open({data->PanelType(), EventConfig{event}});
    return data;
  }
  return nullptr;
}

// Waits until the score on the screen has stopped rising. Closes the popups of chests that open
// meanwhile.
void WatchScore(SteadyPlayer& player) {
  player.Driver.Advance(1);
  EXPECT_TRUE(player.RunUntil(
      [&] {
        if (player.Top() == PanelType::RewardsPopup) player.Driver.Tap("Collect");
        if (player.Top() != PanelType::BattleEventPanel) return false;
        const auto* const score = player.Driver.Find("BattleEventPanel/Score");
        return !score->Get<BattleEventScoreAnimation>()->IsAnimating();
      },
      120));
}

void FightUntil(SteadyPlayer& player, const Model::FightEventData& event, uint64_t score) {
  for (int fights = 0; event.Progress()->CurrentScore() < score && fights < 20; ++fights) {
    EXPECT_TRUE(player.Tap("BattleEventPanel/Fight"));
    player.Fight();
    ASSERT_TRUE(player.RunUntilShown(PanelType::BattleEventPanel));
    WatchScore(player);
  }
}

TEST(EventsStoryTest, BattlesBringAllChestsAndARank) {
  const std::filesystem::path folder = SteadyPlayer::FolderFor("events_story");
  const RunningGame::Options options{
      .EnemyStrength = 0.1, .IsVeteran = true, .SteadyStart = kWednesday, .Folder = folder};
  uint64_t eventId = 0;
  {
    // Plays until the player has the first chest and enough points to take part in the ranking.
    SteadyPlayer player(options);
    const auto event = OpenEvent<Model::FightEventData>(player);
    ASSERT_TRUE(event);
    eventId = event->Id();
    WatchScore(player);
    FightUntil(player, *event, 20);
    player.Driver.Picture("battle_event_open.png");
    EXPECT_TRUE(player.CloseAllPopups());
    EXPECT_TRUE(player.Tap("BottomMenu/Heroes"));
    EXPECT_TRUE(player.Driver.IsSeen("DeckTab/Slots[2]/InAnyTeam"))
        << "the event excluded this hero, but he is still in a team";
  }
  // Sets the score just below the last chest, as if the player had played for some days.
  SteadyPlayer::ChangeAccount(folder, [eventId](Server::Account& account) {
    for (const auto& record : account.Events)
      if (record->EventId == eventId) record->Score = 491;
    for (const auto& item : account.Items)
      item->Amount = std::max(item->Amount, 100U);  // energy for all stages of the best score event
  });
  std::optional<SteadyPlayer> latest(std::in_place, options);
  SteadyPlayer& player = *latest;
  const auto event = OpenEvent<Model::FightEventData>(player);
  ASSERT_TRUE(event);
  WatchScore(player);
  EXPECT_FALSE(event->MilestonesData->AllMilestonesCollected());
  FightUntil(player, *event, 500);
  EXPECT_TRUE(event->MilestonesData->AllMilestonesCollected());
  player.Driver.Picture("battle_event_story.png");

  // Plays the best score event, stage by stage.
  const auto stages = OpenEvent<Model::BestScoreEventData>(player);
  ASSERT_TRUE(stages);
  player.Driver.Advance(1);
  if (player.Top() == PanelType::BestScoreEventRulesPopup) player.Driver.PressBack();
  for (int fights = 0; fights < 20 && stages->MaxLevelNo() <= 10 && !HasFailure(); ++fights) {
    const int stage = stages->MaxLevelNo();
    // Taps the stage's button if it is visible. Searches for the stage's number, since the list
    // reuses its objects for other stages when it scrolls.
    const auto tap = [&] {
      for (int slot = 0;; ++slot) {
        const std::string name = Base::Format("BestScoreStagesGridCollectionSlot[{0}]", slot);
        if (!player.Driver.Find(name)) return false;
        if (player.Driver.TextOf(name + "/Number") == std::to_string(stage)) {
          return bool(player.Driver.Tap(name + "/Fight"));
        }
      }
    };
    for (int i = 0; i < 10 && !tap(); ++i) {
      static_cast<void>(player.Driver.Drag("BestScoreEventPanel/Pages", {0, 150}));
      player.Driver.Advance(1);
    }
    player.Fight();
    ASSERT_TRUE(player.RunUntilShown(PanelType::BestScoreEventPanel));
    player.Driver.Advance(1);
  }
  player.Driver.Picture("best_score_story.png");

  EXPECT_EQ(stages->MaxLevelNo(), 11);
  EXPECT_EQ(player.Server.Complaints(), std::vector<std::string>());
  latest.reset();

  // The player comes back some days after both events have ended. The awards for his ranks wait
  // until he takes them.
  RunningGame::Options later = options;
  *later.SteadyStart += 5 * kDay;
  later.IsGreeted = true;
  latest.emplace(later);
  int places = 0;
  static_cast<void>(player.RunUntil(
      [&] {
        if (player.Top() == PanelType::BattleEventAwaitingRewardsPopup) {
          player.Driver.Advance(1);
          // Popups without a rank show rewards that the player hadn't taken in other events.
          if (!player.Driver.TextOf("HeaderLoader/Time").empty()) {
            player.Driver.Picture(Base::Format("event_place_{0}.png", ++places));
            EXPECT_EQ(player.Driver.TextOf("HeaderLoader/Time"), "Ended");
          }
          EXPECT_TRUE(player.Tap("BattleEventAwaitingRewardsPopup/Claim"));
        } else if (player.Top() == PanelType::IdleRewardsPopup) {
          player.Driver.Tap("IdleRewardsPopup/Collect");
        } else if (player.Top() != PanelType::MainScreen) {
          player.Driver.PressBack();
        } else {
          player.Driver.Advance(2);
          // More popups only open when the player leaves the home tab and returns.
          if (player.Top() == PanelType::MainScreen) {
            static_cast<void>(player.Driver.Tap("BottomMenu/Heroes"));
            player.Driver.Advance(1);
            static_cast<void>(player.Driver.Tap("BottomMenu/Home"));
          }
        }
        return !player.Services()->DataRoot()->AwaitingRewardsCache().HasAwaitingRewards(
            Model::AwaitingRewardsType::Event);
      },
      60));
  player.Driver.Advance(10);
  EXPECT_NE(player.Top(), PanelType::BattleEventAwaitingRewardsPopup)
      << "each reward is shown once";
  EXPECT_EQ(places, 2);
  EXPECT_EQ(player.Server.Complaints(), std::vector<std::string>());
  latest.reset();
  std::filesystem::remove_all(folder);
}

TEST(EventsStoryTest, SummonsAndHeroesBringAllRewards) {
  const std::filesystem::path folder = SteadyPlayer::FolderFor("summons_story");
  const RunningGame::Options options{
      .IsVeteran = true, .SteadyStart = kWednesday, .Folder = folder};
  { const SteadyPlayer newcomer(options); }
  // Gives the player tokens, heroes of all kinds, and room for more heroes.
  SteadyPlayer::ChangeAccount(folder, [](Server::Account& account) {
    account.Player->ExtraHeroesCapacity = 1000;
    account.HasBroughtHeroes = false;
    for (const auto& item : account.Items)
      item->Amount = std::max(item->Amount, 100U);
    for (const auto& record : account.Events)
      record->Score = 25;  // a round ends at 30 points, so summoning ten heroes starts the next one
    for (size_t i = 0, count = account.Heroes.size(); i < count; ++i) {
      Server::Records::PlayerHeroRefT twin = *account.Heroes[i];
      twin.Stars = 6;
      for (int copy = 0; copy < 3; ++copy)
        Server::AddRecord(account, account.Heroes, twin);
    }
  });
  {
    SteadyPlayer player(options);
    const auto gathering = OpenEvent<Model::CollectHeroesEventData>(player);
    ASSERT_TRUE(gathering);
    EXPECT_TRUE(player.RunUntil([&] { return player.Top() == PanelType::RewardsPopup; }));
    player.ClaimRewards();
    EXPECT_TRUE(gathering->MilestonesData->AllMilestonesCollected());
    player.Driver.Picture("gathering_story.png");

    const auto summons = OpenEvent<Model::SummonEventData>(player);
    ASSERT_TRUE(summons);
    for (int tens = 0; tens < 10 && !HasFailure(); ++tens) {
      player.ClaimRewards();
      if (player.Top() == PanelType::SummonEventResetMilestonesPopup) {
        player.Driver.Picture(Base::Format("summon_round_{0}.png", summons->CompletedCount()));
        EXPECT_EQ(summons->Progress()->CurrentScore(), 5u);
        EXPECT_TRUE(player.Tap("OnClickCheckOut"));
        player.ClaimRewards();  // for the first steps of the new round
      }
      if (summons->CompletedCount() == summons->CompleteTimes()) break;
      ASSERT_EQ(player.Top(), PanelType::SummonEventPanel);
      EXPECT_TRUE(player.Tap("SummonEventPanel/GoToSummon"));
      EXPECT_TRUE(player.Tap("SummonPreviewScreen/SummonTen"));
      // The best heroes are shown alone before the others.
      ASSERT_TRUE(player.RunUntilShown(PanelType::SummonAnimation));
      EXPECT_TRUE(player.RunUntil(
          [&] {
            const bool isAny =
                player.Driver.IsSeen("Single/Claim") || player.Driver.IsSeen("Many/Claim");
            if (!isAny) player.Driver.Tap("SummonAnimationScreen");
            for (const char* const button : {"Single/Claim", "Many/Claim"}) {
              if (player.Driver.IsSeen(button)) player.Driver.Tap(button);
            }
            return player.Top() != PanelType::SummonAnimation;
          },
          60));
      player.ClaimRewards();
      // After a completed round, a popup leads back to the event. Otherwise, the player goes back
      // himself.
      if (player.Top() != PanelType::SummonEventResetMilestonesPopup) {
        EXPECT_TRUE(player.Tap("SummonPreviewScreen/Back"));
      }
    }
    EXPECT_EQ(summons->CompletedCount(), summons->CompleteTimes());
    player.Driver.Picture("summon_event_story.png");
    EXPECT_EQ(player.Server.Complaints(), std::vector<std::string>());
  }
  std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace Brannick::Ui
