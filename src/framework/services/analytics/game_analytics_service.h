#pragma once

#include <memory>
#include <string>

#include "framework/services/analytics/analytics_container.h"
#include "framework/services/ports/game_analytics.h"
#include "platform/scene/component.h"

namespace Ostrel::Analytics {

// Reports the player's purchases.
class GameAnalyticsService final : public IAnalyticsService {
 public:
  explicit GameAnalyticsService(std::shared_ptr<Vantic::Ports::IGameAnalytics> gameAnalytics)
      : _gameAnalytics(std::move(gameAnalytics)) {}

  void Initialize() override {}
  void SendEvent(const AnalyticsEvent&) override {}
  void SendPurchaseEvent(const AnalyticsPurchaseEvent& event) override;

 private:
  const std::shared_ptr<Vantic::Ports::IGameAnalytics> _gameAnalytics;
};

// Starts the analytics service in this component's first frame. Development builds report to a
// separate account.
class GameAnalyticsLauncher : public Platform::Component {
 public:
  void Describe(Platform::Fields& fields) override;
  void OnFirstFrame() override;

 private:
  std::string _developmentGameKey;
  std::string _developmentSecretKey;
};

}  // namespace Ostrel::Analytics
