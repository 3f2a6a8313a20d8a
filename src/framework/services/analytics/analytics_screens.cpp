/*
 * Keeps a list of visits that starts from the stored one, grows in SendEvent, and is handed to the
 * game by Send. Both a new visit and the timer of Reset lead to Send, and OnSent empties the list,
 * stores it and starts the timer again.
 */
#include "framework/services/analytics/analytics_screens.h"

#include "base/callback.h"
#include "base/rounding.h"
#include "framework/services/analytics/analytics_event.h"

namespace Ostrel::Analytics {

AnalyticsScreens::AnalyticsScreens(Game game, Vantic::LocalDataSetting<Visits>& visitedPanels,
                                   std::shared_ptr<Core::IUnixTimeProvider> unixTimeProvider,
                                   Vantic::Wrappers::ICoroutineRunner& coroutineRunner)
    : _game(std::move(game)),
      _storedPanels(visitedPanels),
      _unixTimeProvider(std::move(unixTimeProvider)),
      _coroutineRunner(coroutineRunner) {}

void AnalyticsScreens::Initialize() {
  _visitedPanels = _storedPanels.Get();
  Reset();
}

void AnalyticsScreens::SendEvent(const AnalyticsEvent& event) {
  const auto* const place = std::get_if<std::string>(&event.Value);
  if (!place || place->empty()) return;
  _visitedPanels.push_back({.Type = *place,
                            .ClientTs = _unixTimeProvider->GetUnixTimeSeconds(),
                            .ServerTs = Base::TowardZero<int64_t>(_game.GetServerTime())});
  Send();
}

void AnalyticsScreens::Send() {
  if (_visitedPanels.empty() || _waitingForResponse || !_game.HasToken()) return;
  // Capacity is signed and the size is unsigned, hence cmp_less. With a Capacity of 3, two visits
  // wait, and the third is sent along with them.
  if (std::cmp_less(_visitedPanels.size(), _game.GetLimits().Capacity)) return;
  // Set before the call, because an answer that arrives during the call would otherwise be
  // overwritten, and later batches would be blocked.
  _waitingForResponse = true;
  _game.Send(_visitedPanels, {this, &AnalyticsScreens::OnSent});
}

void AnalyticsScreens::OnSent() {
  _visitedPanels.clear();
  _storedPanels.Set(_visitedPanels);
  Reset();
}

// Restarts the timer that calls Send, because visits may still be waiting for the player's login.
void AnalyticsScreens::Reset() {
  _waitingForResponse = false;
  _coroutineRunner.Stop(_coroutine);
  _coroutine = _coroutineRunner.Run(SendAfter(_game.GetLimits().DelaySeconds));
}

Platform::Routine AnalyticsScreens::SendAfter(double seconds) {
  co_await Platform::WaitSeconds(seconds);
  Send();
}

}  // namespace Ostrel::Analytics
