#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "base/callback.h"
#include "base/liveness.h"
#include "base/record.h"
#include "framework/core/kernel/clocks.h"
#include "framework/core/threading/coroutine_runner.h"
#include "framework/services/analytics/analytics_container.h"
#include "framework/services/storage/local_data.h"

namespace Ostrel::Analytics {

// The player has visited a place of the game.
struct AnalyticsScreenData {
  std::string Type;
  int64_t ClientTs = 0;  // Unix seconds of the device
  int64_t ServerTs = 0;  // and of the server
  RECORD(Type, ClientTs, ServerTs);
};

// Collects the places that the player visits, and sends them to the game server in batches. What he
// visits while a batch is on its way isn't sent.
class AnalyticsScreens final : public IAnalyticsService, public Base::Living {
 public:
  using Visits = std::vector<AnalyticsScreenData>;

  // When a batch is sent: from so many visits on, or after that time if it had to wait for the
  // player to log in.
  struct Limits {
    int32_t Capacity = 0;
    int32_t DelaySeconds = 0;
  };
  struct Game {
    Base::Callback<bool()> HasToken;
    Base::Callback<Limits()> GetLimits;
    Base::Callback<double()> GetServerTime;
    Base::Callback<void(const Visits&, Base::Callback<void()> answered)> Send;
  };

  AnalyticsScreens(Game game, Vantic::LocalDataSetting<Visits>& visitedPanels,
                   std::shared_ptr<Core::IUnixTimeProvider> unixTimeProvider,
                   Vantic::Wrappers::ICoroutineRunner& coroutineRunner);

  // Begins with the visits that an earlier run has left.
  void Initialize() override;
  // Every event whose value is a text is a visit to that place.
  void SendEvent(const AnalyticsEvent& event) override;
  void SendPurchaseEvent(const AnalyticsPurchaseEvent&) override {}

 private:
  void Send();
  void OnSent();
  void Reset();
  Platform::Routine SendAfter(double seconds);

  const Game _game;
  Vantic::LocalDataSetting<Visits>& _storedPanels;
  const std::shared_ptr<Core::IUnixTimeProvider> _unixTimeProvider;
  Vantic::Wrappers::ICoroutineRunner& _coroutineRunner;
  Visits _visitedPanels;
  bool _waitingForResponse = false;
  Platform::RoutineHandle _coroutine;
};

}  // namespace Ostrel::Analytics
