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

  // Adds the playing time to `timerData`, or to new data if that is null. The data can be read
  // while the timer is running.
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
  // Whether to ignore the next frame, because its duration includes time in the background.
  bool _skipFrame = false;
  bool _pauseTimer = false;
  Data _timerData;
};

}  // namespace Ostrel::Vantic
