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

// A visit of the player to a place in the game, such as a screen.
struct AnalyticsScreenData {
  std::string Type;
  int64_t ClientTs = 0;  // Unix seconds of the device
  int64_t ServerTs = 0;  // Unix seconds of the server
  RECORD(Type, ClientTs, ServerTs);
};

// Collects the places that the player visits, and sends them to the game server in batches. Visits
// during the sending of a batch are lost.
class AnalyticsScreens final : public IAnalyticsService, public Base::Living {
 public:
  using Visits = std::vector<AnalyticsScreenData>;

  // Visits are sent when there are at least `Capacity` of them and the player is logged in. This is
  // checked at each visit, and also `DelaySeconds` after the start and after each batch.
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

  // Starts with the visits that are stored on the device.
  void Initialize() override;
  // If the event's value is a string, it counts as a visit to the place with this name. Other
  // events are ignored.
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
