#pragma once

#include <cstdint>
#include <optional>

#include "app/contract/scene_object.h"
#include "platform/device/clock.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"

namespace Platform {
class GameObject;
}

namespace Brannick::Ui {

// Shows another object some seconds after this component was enabled.
class EnableWithDelay : public SceneObject {
 public:
  void ChangeDelay(uint16_t milliseconds) {
    _delaySeconds = static_cast<float>(milliseconds) / 1000;
  }

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnEnable() override;
  void CustomOnDisable() override;

 private:
  void ShowTarget(bool isShown) const;

  Platform::Handle<Platform::GameObject> _target;
  float _delaySeconds = 10;

  // Set at run time, not by layouts.
  Platform::RoutineHandle _enabling;
};

// The last resort if the game waits in vain: restarts it when this component has been enabled for
// `_delaySeconds`.
class GameAutoReload : public SceneObject {
 public:
  void ChangeDelay(uint16_t milliseconds) {
    _delaySeconds = static_cast<float>(milliseconds) / 1000;
  }
  void RestartTimer() {
    if (_stopwatch) _stopwatch->Restart();
  }

  void OnUpdate() override;
  // The time while the game is in the background doesn't count.
  void OnApplicationPause(bool isPaused) override {
    if (!isPaused) RestartTimer();
  }
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnEnable() override;
  void CustomOnDisable() override { _stopwatch.reset(); }

 private:
  float _delaySeconds = 10;  // 0 means never

  // Set at run time, not by layouts.
  std::optional<Platform::Stopwatch> _stopwatch;
};

}  // namespace Brannick::Ui
