#pragma once

#include <memory>
#include <string>

#include "framework/services/analytics/analytics_container.h"
#include "framework/services/ports/game_analytics.h"
#include "platform/scene/component.h"

namespace Ostrel::Analytics {

// Reports what the player buys.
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

// Starts the service, from a scene. Development builds report to an account of their own.
class GameAnalyticsLauncher : public Platform::Component {
 public:
  void Describe(Platform::Fields& fields) override;
  void OnFirstFrame() override;

 private:
  std::string _developmentGameKey;
  std::string _developmentSecretKey;
};

}  // namespace Ostrel::Analytics
