#pragma once

#include <gtest/gtest.h>

#include "app/contract/game_master.h"
#include "app/panels/panels_manager.h"
#include "data/root/player_profile.h"
#include "framework/core/engine/prefabs_pools.h"
#include "framework/services/analytics/analytics_container.h"
#include "model/player/seen_badges.h"
#include "services/store/brannick_store.h"
#include "tests/support/framework/test_assets.h"
#include "tests/support/model/behaviour_recorder.h"
#include "tests/support/model/model_services.h"
#include "tests/support/platform/test_driver.h"
#include "tests/support/tables/sample_game.h"
#include "ui/toolkit/badges/badge_actions.h"

// Opens screens quickly, without starting the whole game. There are the game's services, the
// settings, texts and pictures of the sample game, and the real panels manager. The test answers
// the requests that a screen sends to the server:
//
//   Server.On("api/quests/claim", {AnsweringCommunicator::Written<Tables::Rewards>("{...}")});
//   Open(PanelType::Quests);
//   EXPECT_TRUE(Driver.Tap("Claim"));
//   Server.AnswerAll();
class ScreenTest : public testing::Test, protected ModelServices {
 protected:
  ScreenTest();
  ~ScreenTest() override;

  // Takes a static table from the sample game, as if the server had sent it.
  template <class Table>
  void ReceiveSample() {
    EXPECT_TRUE(DataRoot.Store(Table::TypeName, SampleBytes(Table::TypeName)));
    DataRoot.NotifyDataUpdated({{std::string(Table::TypeName), {}, false}});
  }
  void Open(Brannick::PanelOpening opening);
  // From now on, not only pictures can be loaded, but also bundles, which contain figures, effects
  // and layouts.
  void LoadBundles();
  // From now on no file can be read.
  void LoseFiles();
  Brannick::IPanelsManager& Screens() const { return *Services.PanelsManager(); }

  Platform::TestDriver Driver{Runtime};

 private:
  struct SilentAnalytics final : Ostrel::Analytics::IAnalyticsService {
    void Initialize() override {}
    void SendEvent(const Ostrel::Analytics::AnalyticsEvent&) override {}
    void SendPurchaseEvent(const Ostrel::Analytics::AnalyticsPurchaseEvent&) override {}
  };

  SilentAnalytics _analytics;
  BehaviourRecorder _behaviour;
  std::optional<Brannick::BrannickStore> _store;
  Brannick::Data::PlayerProfile _profile{DataRoot};
  Ostrel::Vantic::PrefabsPools _pools;
  std::optional<Brannick::Model::SeenBadges> _seenBadges;
  Brannick::Ui::BadgeActions _badgeActions{Services};
  Ostrel::Vantic::Assets::TestAssets _pictures;
};
