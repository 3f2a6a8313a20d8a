/*
 * Checks that a sender reports the panel name from its layout to the analytics service, and that
 * one without a name sends nothing. A recording service takes the place of the real one and is
 * installed before the first send.
 */
#include "ui/toolkit/analytics_screens_sender.h"

#include <gtest/gtest.h>

#include "framework/services/analytics/analytics_container.h"
#include "framework/services/analytics/analytics_event.h"
#include "platform/content/content.h"
#include "tests/support/app_contract/test_game_master.h"

namespace Brannick::Ui {
namespace {

struct RecordingAnalytics final : Ostrel::Analytics::IAnalyticsService {
  void Initialize() override {}
  void SendEvent(const Ostrel::Analytics::AnalyticsEvent& event) override {
    Events += event.ToString() + ";";
  }
  void SendPurchaseEvent(const Ostrel::Analytics::AnalyticsPurchaseEvent&) override {}
  std::string Events;
};

TEST(AnalyticsScreensSenderTest, SendsTheNameSetInTheLayout) {
  const Platform::Runtime runtime;
  auto& named = *Platform::ReadObject(
                     R"(object "Shop" { AnalyticsScreensSender { _event: "Shop" } })", "shop")
                     .Get<AnalyticsScreensSender>();

  RecordingAnalytics analytics;
  ServiceLocator services;
  services.SetAnalytics(&analytics);
  TestGameMaster::Use(services);
  named.Send();
  Platform::GameObject::Create("unnamed").Add<AnalyticsScreensSender>().Send();
  // The whole record is compared, so an event from the unnamed sender would show up as a second
  // entry.
  EXPECT_EQ(analytics.Events, "Name: visited_panels, Value: Shop;");
}

}  // namespace
}  // namespace Brannick::Ui
