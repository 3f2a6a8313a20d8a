#include "ui/toolkit/analytics_screens_sender.h"

#include <gtest/gtest.h>

#include "app/contract/game_master.h"
#include "app/contract/service_locator.h"
#include "framework/services/analytics/analytics_container.h"
#include "framework/services/analytics/analytics_event.h"
#include "platform/content/content.h"
#include "platform/fields/class_info.h"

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

class OwnerOfServices : public IGameMaster {
 public:
  void LoadGame(Ostrel::Core::IDependencyInjector&) override {}
  Brannick::ServiceLocator* ServiceLocator() const override { return &_services; }
  void LoadingStateChanged(const GameLoadingEventArgs&) override {}
  const std::optional<GameLoadingEventArgs>& LastLoadingState() const override { return _state; }

 protected:
  void ReloadInternal(IApplicationController*, std::string_view, bool) override {}

 private:
  mutable Brannick::ServiceLocator _services;
  std::optional<GameLoadingEventArgs> _state;
};
const Platform::Registered<OwnerOfServices> registered;

TEST(AnalyticsScreensSenderTest, SendsThePlaceThatTheLayoutNames) {
  const Platform::Runtime runtime;
  auto& named = *Platform::ReadObject(
                     R"(object "Shop" { AnalyticsScreensSender { _event: "Shop" } })", "shop")
                     .Get<AnalyticsScreensSender>();
  named.Send();  // there is nobody to tell yet

  RecordingAnalytics analytics;
  auto& gameMaster = Platform::GameObject::Create("master").Add<OwnerOfServices>();
  gameMaster.ServiceLocator()->SetAnalytics(&analytics);
  named.Send();
  Platform::GameObject::Create("unnamed").Add<AnalyticsScreensSender>().Send();
  EXPECT_EQ(analytics.Events, "Name: visited_panels, Value: Shop;");
}

}  // namespace
}  // namespace Brannick::Ui
