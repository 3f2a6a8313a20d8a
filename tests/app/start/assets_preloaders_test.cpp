/*
 * Checks which files are requested before they are needed: those of the heroes in the defence team
 * and the welcome popups of events that the player hasn't seen. Each test stores tables, runs a
 * preloader and compares the requested file numbers. The test assets stand in for real loading, so
 * a test decides itself when a file arrives.
 */
#include "app/start/assets_preloaders.h"

#include <gmock/gmock.h>

#include "data/root/local_data_manager.h"
#include "data/tables/player/player.h"
#include "data/tables/player/progress.h"
#include "data/tables/static/events.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/heroes.h"
#include "model/player/seen_badges.h"
#include "tests/support/framework/test_assets.h"
#include "tests/support/model/model_services.h"

namespace Brannick::App {
namespace {

using testing::ElementsAre;

struct AssetsPreloadersTest : testing::Test, ModelServices {
  AssetsPreloadersTest() { Services.SetAssetsLoader(&Assets.Loader); }

  // Returns those of the files 1 to 9 that were requested.
  std::vector<int> Loaded() {
    std::vector<int> files;
    for (int file = 1; file < 10; ++file) {
      if (Assets.Loads(file) != 0) files.push_back(file);
    }
    return files;
  }

  Ostrel::Vantic::Assets::TestAssets Assets{Logger};
};

TEST_F(AssetsPreloadersTest, LoadTheDefenceTeam) {
  HeroesPreloader preloader(Services);
  preloader.PreLoad();
  // Nothing has been stored yet, so there is nothing to wait for.
  EXPECT_FALSE(preloader.IsLoading());
  Store<Tables::StaticHeroes>(R"({Collection: [
      {Id: 1, BodyFile: 1, AvatarFile: 2, HitSoundFile: 30}, {Id: 2, BodyFile: 3, AvatarFile: 4}]})");
  // DefenceTeamNo 2 selects the second entry of TeamPositions. Hero 1 has position 2 there and is
  // loaded, while hero 2 has 0 and isn't in that team, so files 3 and 4 stay untouched.
  Store<Tables::PlayerHeroRef>("{Id: 1, HeroTpl: 1, TeamPositions: [0, 2]}");
  Store<Tables::PlayerHeroRef>("{Id: 2, HeroTpl: 2, TeamPositions: [1, 0]}");
  LogIn("{Id: 1, DefenceTeamNo: 2}");
  // Drops earlier audio calls, so that only those of the next PreLoad are compared.
  Audio.Take();
  preloader.PreLoad();
  EXPECT_THAT(Loaded(), ElementsAre(1, 2));
  EXPECT_THAT(Audio.Take(), ElementsAre("Preload 30"));
  EXPECT_TRUE(preloader.IsLoading());
  // A file that arrives as null also ends the waiting, and the preloader then holds no reference
  // to it.
  Assets.Set(1, nullptr);
  Assets.Set(2, nullptr);
  EXPECT_FALSE(preloader.IsLoading());
  EXPECT_EQ(Assets.References(1), 0);
}

TEST_F(AssetsPreloadersTest, LoadPopupsOfNewEvents) {
  Store<Tables::GameSettings>("{EventsEnabled: 1}");
  // Only event 11 qualifies. The popup of 12 is in SeenWelcomePopups, 13 has no popup, 14 is
  // marked as seen below, and 15 has no EndTs.
  Store<Tables::StaticEvents>(R"({Collection: [
      {Id: 11, EndTs: 9, WelcomePopupId: 1}, {Id: 12, EndTs: 9, WelcomePopupId: 2}, {Id: 13, EndTs: 9},
      {Id: 14, EndTs: 9, WelcomePopupId: 4}, {Id: 15, WelcomePopupId: 5}]})");
  for (int event = 11; event <= 15; ++event) {
    const std::string id = std::to_string(event);
    Store<Tables::PlayerEventRef>("{Id: " + id + ", EventId: " + id + "}");
  }
  Notify();
  Services.LocalData()->SeenWelcomePopups = {12};
  Model::SeenBadges seen(Services);
  Services.SetSeenBadges(&seen);
  seen.SetEventAsSeen(14);
  EventsPreloader(Services).PreLoad();
  EXPECT_THAT(Loaded(), ElementsAre(1));
}

}  // namespace
}  // namespace Brannick::App
