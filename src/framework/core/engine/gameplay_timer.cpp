/*
 * Adds the length of each frame to two totals while the timer runs; a pause holds back only one of
 * them.
 */
#include "framework/core/engine/gameplay_timer.h"

#include <utility>

#include "platform/fields/class_info.h"
#include "platform/frame/runtime.h"

namespace Ostrel::Vantic {
namespace {

const Platform::Registered<GameplayTimer> registered;

}  // namespace

void GameplayTimer::StartTimer(Data timerData) {
  // Guarantees that OnUpdate has data to write to once the timer is on.
  _timerData = timerData ? std::move(timerData) : std::make_shared<Data::element_type>();
  _updateTimer = true;
  _skipFrame = _pauseTimer = false;
}

void GameplayTimer::OnUpdate() {
  // A stopped timer keeps the skip mark, but StartTimer clears it. A running one uses it up for a
  // single frame.
  if (!_updateTimer || std::exchange(_skipFrame, false)) return;
  const double seconds = Platform::Runtime::Current().Time().UnscaledDeltaTime;
  _timerData->DurationWithPause += seconds;
  if (!_pauseTimer) _timerData->DurationWithoutPause += seconds;
}

}  // namespace Ostrel::Vantic
