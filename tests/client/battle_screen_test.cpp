// Battles from the main screen and back, by tapping and with a real server.
#include <gmock/gmock.h>

#include <iterator>
#include <numeric>
#include <sstream>

#include "app/contract/client_configs.h"
#include "app/contract/main_screen.h"
#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_instance.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "battle/scene/items/vantic_item.h"
#include "battle/setup/start/battle_data_factory.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/root/projected_server_time.h"
#include "framework/core/engine/gameplay_timer.h"
#include "framework/services/assets/asset_destroy_guard.h"
#include "framework/services/assets/asset_handle.h"
#include "model/events/events.h"
#include "model/events/fight_events.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "model/items/currencies.h"
#include "model/items/item_template.h"
#include "model/items/items_inventory.h"
#include "model/levels/levels.h"
#include "model/player/current_player.h"
#include "model/player/current_player_services.h"
#include "model/player/player_level_up_presenter.h"
#include "platform/audio/audio.h"
#include "platform/audio/recording_audio.h"
#include "platform/scene/game_object.h"
#include "platform/ui/image.h"
#include "tests/support/application/running_game.h"
#include "ui/cards/heroes/hero_slots.h"

namespace Brannick {
namespace {

// Closes the popups that may greet the player.
void CloseWelcome(RunningGame& game) {
  const auto& panels = *game.Services()->PanelsManager();
  for (int i = 0; i < 20; ++i) {
    game.Driver.Advance(0.3);
    const auto top = panels.GetTopMostPanel();
    if (top && top->Type() != PanelType::MainScreen) {
      top->PanelBehaviour()->Close();
    }
  }
}

TEST(BattleScreenTest, APlayerWinsALevelAndPlaysTheNext) {
  RunningGame game({.EnemyStrength = 0.3});
  ASSERT_TRUE(game.Start());
  CloseWelcome(game);
  const auto played = game.Services()->ClientConfigs()->GameplayTimer()->TimerData();
  const double before = played->DurationWithPause;
  ASSERT_TRUE(game.Driver.Tap("Home/Battle"));
  ASSERT_TRUE(game.RunUntilShown(PanelType::Battle));
  ASSERT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen("Foot/Fight"); }));
  game.Driver.Advance(1);
  game.Driver.Picture("battle_before.png");
  // The player looks at one of his heroes and comes back to the same team.
  ASSERT_TRUE(game.RunUntil([&] { return bool(game.Driver.Tap("BattlePanel/Heroes/Hint[1]")); }));
  ASSERT_TRUE(game.RunUntilShown(PanelType::HeroInstanceDetails));
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  game.Driver.PressBack();
  ASSERT_TRUE(game.RunUntilShown(PanelType::Battle));
  game.Driver.Advance(1);
  game.Driver.Picture("battle_before_again.png");
  ASSERT_TRUE(game.RunUntil([&] { return bool(game.Driver.Tap("Foot/Fight")); }));
  ASSERT_TRUE(game.RunUntil([&] { return !game.Driver.IsSeen("Foot/Fight"); }));
  // Items that the player sees for the first time are explained.
  ASSERT_TRUE(game.RunUntilShown(PanelType::NewBattleItemPopup));
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  game.Driver.Picture("new_battle_item.png");
  ASSERT_TRUE(game.RunUntil([&] {
    game.Driver.Tap("NewBattleItemPopup/Continue");
    return bool(game.Driver.Tap("BattlePanel/Auto"));
  }));
  game.Driver.Advance(4);
  game.Driver.Picture("battle_auto.png");
  const auto& panels = *game.Services()->PanelsManager();
  ASSERT_TRUE(
      game.Driver.RunUntil([&] { return panels.IsVisible(PanelType::BattleVictory); }, 600));
  EXPECT_TRUE(game.Driver.Find("BattleVictoryPanel/Meadow")->Get<Platform::Image>()->Sprite())
      << "the background was loaded during the battle";
  ASSERT_TRUE(
      game.Driver.RunUntil([&] { return game.Driver.IsSeen("BattleVictoryPanel/Next"); }, 600));
  EXPECT_EQ(game.Driver.TextOf("Victory"), "Victory!");
  EXPECT_GT(played->DurationWithPause, before + 10)
      << "the time of the whole run includes the battle";
  game.Driver.Advance(3);
  game.RunUntil([] { return false; }, 0.5);  // lets the pictures load
  game.Driver.Picture("victory_won.png");
  ASSERT_TRUE(game.Driver.Tap("BattleVictoryPanel/Next"));
  ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen));

  // Plays the next level, which brings a new hero.
  CloseWelcome(game);
  const size_t heroes = game.Services()->DataRoot()->HeroesInventory().Data().size();
  ASSERT_TRUE(game.Driver.Tap("Home/Battle"));
  ASSERT_TRUE(game.RunUntil([&] { return bool(game.Driver.Tap("Foot/Fight")); }));
  // Auto battle was switched off after the first battle, so the player switches it on again.
  ASSERT_TRUE(game.RunUntil([&] { return bool(game.Driver.Tap("BattlePanel/Auto")); }));
  ASSERT_TRUE(game.Driver.RunUntil(
      [&] { return game.Services()->PanelsManager()->IsVisible(PanelType::BattleVictory); }, 600));
  ASSERT_TRUE(game.RunUntilShown(PanelType::NewHeroRewardPopup));
  game.RunUntil([] { return false; }, 1);
  game.Driver.Picture("victory_hero.png");
  EXPECT_EQ(game.Services()->DataRoot()->HeroesInventory().Data().size(), heroes + 1);
  ASSERT_TRUE(game.RunUntil([&] {
    if (game.Services()->PanelsManager()->IsVisible(PanelType::NewHeroRewardPopup)) {
      game.Driver.PressBack();
    }
    return bool(game.Driver.Tap("BattleVictoryPanel/Next"));
  }));
  EXPECT_TRUE(game.RunUntilShown(PanelType::MainScreen));
  EXPECT_EQ(game.Server.Complaints(), std::vector<std::string>());
}

// At each step, the server fails for a while. Repeated requests must count only once.
TEST(BattleScreenTest, ABadConnectionCostsNothingTwice) {
  RunningGame game({.EnemyStrength = 0.3});
  ASSERT_TRUE(game.Start());
  CloseWelcome(game);
  const auto has = [&](Model::CurrencyType type) {
    return game.Services()->Currencies()->GetCurrency(type).CurrentAmount();
  };
  const uint32_t energy = has(Model::CurrencyType::Energy);
  ASSERT_TRUE(game.Driver.Tap("Home/Battle"));
  ASSERT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen("Foot/Fight"); }));
  game.Server.SetScript("api/campaign/battlebegin", {.Times = 2, .Status = 503});
  ASSERT_TRUE(game.RunUntil([&] { return bool(game.Driver.Tap("Foot/Fight")); }));
  ASSERT_TRUE(game.RunUntilShown(PanelType::NewBattleItemPopup));
  const uint32_t fee = energy - has(Model::CurrencyType::Energy);
  EXPECT_GT(fee, 0);
  EXPECT_LT(fee, 10);
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  ASSERT_TRUE(game.RunUntil([&] {
    game.Driver.Tap("NewBattleItemPopup/Continue");
    return !game.Driver.IsSeen("NewBattleItemPopup");
  }));

  // Counts the battle items. The next lines use one of them, while the server first answers with
  // errors. The battle must continue all the same.
  const auto items = [&] {
    uint32_t count = 0;
    for (const auto& [id, item] : game.Services()->DataRoot()->CurrentPlayerItemsInventory().Data())
      if (item->ItemTemplate()->Data().Type() == Tables::ItemType::BattleItem) {
        count += item->Data().Amount();
      }
    return count;
  };
  const uint32_t itemsBefore = items();
  game.Server.SetScript("api/campaign/battleitemuse", {.Times = 2, .Status = 503});
  ASSERT_TRUE(game.RunUntil([&] { return bool(game.Driver.Tap("Bar/Item 1")); }));
  ASSERT_TRUE(
      game.RunUntil([&] { return bool(game.Driver.Tap("VanticBattleConsumableMarker[0]")); }));
  EXPECT_TRUE(game.RunUntil([&] { return items() == itemsBefore - 1; }));

  game.Server.SetScript("api/campaign/battleend",
                        {.Times = 5, .Text = "<!DOCTYPE html><title>Closed for repairs</title>"});
  const auto wealth = [&] {
    using enum Model::CurrencyType;
    return has(Exp) + has(Gold) + has(Elixir);
  };
  const uint32_t wealthBefore = wealth();
  ASSERT_TRUE(game.RunUntil([&] { return bool(game.Driver.Tap("BattlePanel/Auto")); }));
  ASSERT_TRUE(
      game.Driver.RunUntil([&] { return game.Driver.IsSeen("BattleVictoryPanel/Next"); }, 600));
  game.Driver.Advance(3);
  EXPECT_GT(wealth(), wealthBefore);
  std::istringstream rewards(game.Driver.TextOf("BattleVictoryPanel/Grid"));
  EXPECT_EQ(std::accumulate(std::istream_iterator<uint32_t>(rewards), {}, 0U),
            wealth() - wealthBefore);
  EXPECT_EQ(items(), itemsBefore - 1);
  ASSERT_TRUE(game.Driver.Tap("BattleVictoryPanel/Next"));
  EXPECT_TRUE(game.RunUntilShown(PanelType::MainScreen));
  EXPECT_EQ(game.Server.Complaints(), std::vector<std::string>());
}

// Each revival costs more than the one before. If the player follows a tip on the defeat screen, he
// can't return to the lost battle.
TEST(BattleScreenTest, ALostBattleCanBeRevivedOrLeft) {
  RunningGame game({.EnemyStrength = 12, .IsVeteran = true});
  ASSERT_TRUE(game.Start());
  CloseWelcome(game);
  const auto& panels = *game.Services()->PanelsManager();
  const auto gems = [&] {
    return game.Services()->Currencies()->GetCurrency(Model::CurrencyType::Gems).CurrentAmount();
  };
  const auto hearsMusic = [] {
    const auto& audio = static_cast<Platform::RecordingAudio&>(Platform::Audio::Current().Engine());
    return audio.IsPlaying("event:/music/battle");
  };
  const auto lose = [&] {
    ASSERT_TRUE(
        game.Driver.RunUntil([&] { return game.Driver.IsSeen("BattleDefeatPanel/Leave"); }, 600));
    game.Driver.Advance(2);
    EXPECT_FALSE(hearsMusic()) << "the battle has ended";
  };
  const auto fight = [&] {
    ASSERT_TRUE(game.RunUntil([&] { return bool(game.Driver.Tap("Foot/Fight")); }));
    ASSERT_TRUE(game.RunUntil([&] { return !game.Driver.IsSeen("Foot/Fight"); }));
    game.RunUntil([&] { return game.Driver.IsSeen("NewBattleItemPopup"); }, 2);
    while (game.Driver.IsSeen("NewBattleItemPopup")) {
      game.Driver.Tap("NewBattleItemPopup/Continue");
      game.Driver.Advance(0.5);
    }
    // A revived team continues with auto battle, but a new battle begins without it.
    ASSERT_TRUE(game.RunUntil([&] { return bool(game.Driver.Tap("BattlePanel/Auto")); }));
    EXPECT_TRUE(hearsMusic());
  };
  const auto revive = [&](uint32_t least) {
    const uint32_t before = gems();
    const std::string shown = game.Driver.TextOf("Revive/Price");
    EXPECT_TRUE(game.Driver.Tap("BattleDefeatPanel/Revival/Shown/Revive"));
    EXPECT_TRUE(game.RunUntil([&] { return !game.Driver.IsSeen("BattleDefeatPanel"); }));
    EXPECT_EQ(std::to_string(before - gems()), shown);
    EXPECT_GT(before - gems(), least);
    return before - gems();
  };
  ASSERT_TRUE(game.Driver.Tap("Home/Battle"));
  fight();
  lose();
  const uint32_t price = revive(0);
  ASSERT_TRUE(game.RunUntil([&] { return bool(game.Driver.Tap("BattlePanel/Pause")); }));
  game.Driver.Advance(1);
  EXPECT_TRUE(game.Driver.Tap("VanticPausePanel/AllSound"));
  EXPECT_FALSE(game.Services()->LocalData()->AudioEnabled().Get());
  for (const bool isOn : {false, true}) {
    EXPECT_TRUE(game.Driver.Tap("VanticPausePanel/Music"));
    EXPECT_EQ(game.Services()->LocalData()->MusicEnabled().Get(), isOn);
    EXPECT_TRUE(game.Services()->LocalData()->AudioEnabled().Get())
        << "switching the music turns the sound on again";
  }
  EXPECT_TRUE(game.Driver.Tap("VanticPausePanel/Resume"));
  lose();
  revive(price);
  lose();
  game.Driver.Picture("defeat_again.png");

  const auto reports = [&] { return game.Server.CountRequests("api/campaign/battleend"); };
  EXPECT_EQ(reports(), 0) << "a battle that can be revived hasn't been lost yet";
  // The first tip lets the player choose another team for the same battle.
  ASSERT_TRUE(game.Driver.Tap("Tips/Tip 0"));
  ASSERT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen("Foot/Fight"); }));
  EXPECT_FALSE(panels.IsVisible(PanelType::BattleDefeat));
  fight();
  lose();
  EXPECT_EQ(revive(0), price);
  lose();
  const std::pair<std::string, MainScreenType> tips[] = {{"Tips/Tip 1", MainScreenType::Heroes},
                                                         {"Tips/Tip 2", MainScreenType::Summon}};
  for (const auto& [tip, tab] : tips) {
    SCOPED_TRACE(tip);
    ASSERT_TRUE(game.Driver.Tap(tip));
    ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen));
    ASSERT_TRUE(game.RunUntil([&] { return !game.Driver.IsSeen("BattleDefeatPanel"); }));
    game.Driver.Advance(1);
    game.Driver.Picture("after_" + tip.substr(5) + ".png");
    if (panels.IsVisible(PanelType::DailyRewardsPopup)) {  // a daily reward is waiting
      game.Driver.PressBack();
      game.Driver.Advance(1);
    }
    // The battle is completely over, so popups that have waited for its end can open.
    EXPECT_TRUE(game.Services()->PlayerLevelUpPresenter()->CanDisplayPopup());
    EXPECT_EQ(game.Services()->DataRoot()->HeroesTeams().CurrentTeamIndex(), -1);
    EXPECT_TRUE(game.Runtime.FindAll<BattleScene::VanticItemBase>().empty());
    EXPECT_TRUE(panels.GetTopMostPanel()->PanelBehaviour()->CurrentTab() == tab);
    game.Driver.PressBack();
    game.Driver.Advance(1);
    EXPECT_FALSE(panels.IsVisible(PanelType::Battle));
    if (tip == "Tips/Tip 2") break;
    ASSERT_TRUE(game.Driver.Tap("BottomMenu/Home"));
    CloseWelcome(game);
    ASSERT_TRUE(game.Driver.Tap("Home/Battle"));
    fight();
    lose();
    revive(0);
    lose();
  }
  EXPECT_EQ(reports(), 0) << "only the Leave button reports the defeat";
  EXPECT_EQ(game.Server.Complaints(), std::vector<std::string>());
}

// The campaign is different: its levels only show rewards after a victory.
TEST(BattleScreenTest, ALostFloorOfTheTowerShowsTheMissedRewards) {
  RunningGame game({.EnemyStrength = 100, .IsVeteran = true});
  ASSERT_TRUE(game.Start());
  const auto& player = game.Services()->DataRoot()->CurrentPlayer();
  game.Services()->BattleDataFactory()->GoToBattlePanel(
      Tables::LevelType::Tower, player.GetLevelNo(Tables::LevelType::Tower));
  ASSERT_TRUE(game.RunUntil([&] { return bool(game.Driver.Tap("Foot/Fight")); }));
  ASSERT_TRUE(game.RunUntil([&] {
    game.Driver.Tap("NewBattleItemPopup/Continue");
    return bool(game.Driver.Tap("BattlePanel/Auto"));
  }));
  ASSERT_TRUE(
      game.Driver.RunUntil([&] { return game.Driver.IsSeen("BattleDefeatPanel/Leave"); }, 600));
  game.RunUntil([] { return false; }, 1);
  game.Driver.Picture("defeat_tower.png");
  EXPECT_FALSE(game.Driver.TextOf("Missed/Shown/Grid").empty());
  EXPECT_EQ(game.Server.Complaints(), std::vector<std::string>());
}

// Opens the screen on which the player chooses his heroes for a battle of an event. Returns the
// event.
std::shared_ptr<Model::FightEventDataBase> OpenEventBattle(RunningGame& game) {
  const auto& data = *game.Services()->DataRoot();
  std::shared_ptr<Model::FightEventDataBase> fight;
  for (const auto& event :
       data.EventsCache().GetAllActive(game.Services()->ProjectedServerTime())) {
    const auto row = std::dynamic_pointer_cast<Model::FightEventDataBase>(event->Data());
    if (!row || row->LevelType() != Tables::LevelType::Event) continue;
    fight = row;
    game.Services()->CurrentPlayer()->SetCurrentBattleEventId(event->Id());
  }
  const auto& levels = data.Levels().Data().Get(Tables::LevelType::Event)->Data();
  game.Services()->BattleDataFactory()->GoToBattlePanel(Tables::LevelType::Event,
                                                        levels.front()->LevelNo());
  EXPECT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen("Foot/Fight"); }));
  return fight;
}

TEST(BattleScreenTest, HeroesThatAnEventExcludesAreLocked) {
  RunningGame game({.IsVeteran = true});
  ASSERT_TRUE(game.Start());
  const auto event = OpenEventBattle(game);
  ASSERT_TRUE(event);
  game.RunUntil([] { return false; }, 1);
  game.Driver.Picture("event_heroes.png");
  int allowed = 0;
  std::string locked;
  for (int i = 0;; ++i) {
    const std::string name =
        Base::Format("BattlePanel/HeroSlotSelectableGridCollectionSlot[{0}]", i);
    const auto* const card = game.Driver.Find(name);
    if (!card) break;
    const auto& slot = *card->Get<Ui::HeroSlotSelectableGridCollectionSlot>();
    const auto hero = slot.Item()->HeroInstance;
    const bool isInTeam = slot.CurrentSelectedState() == Ui::SelectedState::Selected;
    if (!hero || isInTeam) continue;
    const bool isAllowed = event->IsBattleHeroAllowed(hero.get());
    if (isAllowed) ++allowed;
    if (!isAllowed && locked.empty()) locked = name + "/EventLock/Sign";
    for (const char* const mark : {"/Dark/Shade", "/EventLock/Sign"})
      EXPECT_EQ(game.Driver.Find(name + mark)->IsActive(), !isAllowed) << name << mark;
  }
  EXPECT_GT(allowed, 0);
  EXPECT_TRUE(game.Driver.Tap(locked));
  game.Driver.Step(2);
  EXPECT_THAT(game.Driver.TextOf("Alerts"), testing::HasSubstr("take part"));

  // The list reuses its cards. If a card with the event's lock becomes a free slot, or appears in
  // another battle, its lock must disappear.
  for (const char* const button :
       {"BattlePanel/Sort", "BattlePanel/Colors/Green", "BattlePanel/Sort"})
    EXPECT_TRUE(game.Driver.Tap(button));
  EXPECT_TRUE(game.Driver.Drag("BattlePanel/HeroSlotSelectableGridCollectionSlot[3]", {0, 500}));
  game.RunUntil([] { return false; }, 1);
  EXPECT_FALSE(game.Driver.IsSeen("BattlePanel/EventLock/Sign"))
      << "free slots don't show the event's lock";
  game.Driver.PressBack();
  game.RunUntil([] { return false; }, 1);
  game.Services()->BattleDataFactory()->GoToBattlePanel(Tables::LevelType::Campaign, 1);
  const std::string card = locked.substr(0, locked.find("/EventLock"));
  ASSERT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen(card); }));
  game.Driver.Advance(0.5);
  EXPECT_FALSE(game.Driver.IsSeen(locked));
}

TEST(BattleScreenTest, TheKeysOfAnEventLookLikeItsScoreItem) {
  RunningGame game({.IsVeteran = true});
  ASSERT_TRUE(game.Start());
  const auto& data = *game.Services()->DataRoot();
  const auto counting = OpenEventBattle(game);
  ASSERT_TRUE(counting);
  ASSERT_TRUE(game.RunUntil([&] {
    game.Driver.Tap("Foot/Fight");
    game.Driver.Tap("NewBattleItemPopup/Continue");
    return game.Driver.IsSeen("BattlePanel/Auto") && !game.Driver.IsSeen("NewBattleItemPopup");
  }));
  game.RunUntil(
      [&] {
        game.Driver.Tap("NewBattleItemPopup/Continue");
        game.Driver.Tap("Close");
        return false;
      },
      4);
  game.Driver.Picture("event_keys.png");
  const auto* const counter = game.Driver.Find("Collectable");
  ASSERT_TRUE(counter);
  const auto* const picture =
      counter->GetInChildren<Ostrel::Vantic::Assets::AssetDestroyGuard>(true);
  ASSERT_TRUE(picture && picture->Handle());
  const auto item = data.ItemsTemplates().Find(counting->ScoreItemId());
  EXPECT_EQ(picture->Handle()->Info().ID, item->Data().File());
}

}  // namespace
}  // namespace Brannick
