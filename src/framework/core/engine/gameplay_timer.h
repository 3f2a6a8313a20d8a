#pragma once

#include <memory>

#include "framework/core/utils/gameplay_timer_data.h"
#include "platform/scene/component.h"

namespace Ostrel::Vantic {

// Measures how long the player has been playing, leaving out the time that the application spent
// in the background.
class GameplayTimer : public Platform::Component {
 public:
  using Data = std::shared_ptr<Core::Utils::GameplayTimerData>;

  // Adds to `timerData`, which others may read at any time, or to new data if it is null.
  void StartTimer(Data timerData = nullptr);
  void StopTimer() { _updateTimer = false; }
  void PauseTimer() { _pauseTimer = true; }
  void ResumeTimer() { _pauseTimer = false; }

  const Data& TimerData() const { return _timerData; }

  void OnUpdate() override;
  void OnApplicationFocus(bool hasFocus) override { _skipFrame |= hasFocus; }
  void OnApplicationPause(bool isPaused) override { _skipFrame |= !isPaused; }

 private:
  bool _updateTimer = false;
  bool _skipFrame = false;  // the frame's time would include the time in the background
  bool _pauseTimer = false;
  Data _timerData;
};

}  // namespace Ostrel::Vantic
