#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "app/contract/scene_object.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"

namespace Platform {
class Label;
}

namespace Brannick::Ui {

class MultiSwitch;
class TextSetter;

// Counts down to a time of the server, even while its screen is hidden. At the end it calls its
// action and hides. If `_canBeNegative` is set, it calls the action but counts on below zero.
class GenericTimerBehaviour : public SceneObject {
 public:
  using Action = Base::Callback<void()>;

  // `endTimestamp` is server time in seconds. If it has passed, the action is called immediately.
  void SetTimer(double endTimestamp, Action timerEndedAction = {});
  // Hides the timer without ending it. It continues invisibly until `SetTimer` is called again.
  void HideTimer();

  int64_t GetSecondsLeft() const;
  std::string GetTimerText() const;

  void OnDestroyed() override { _ticking.Stop(); }
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  using Handle = Platform::Handle<GenericTimerBehaviour>;

  static Platform::Routine Tick(Handle timer);
  void StartTicking();
  bool Update();
  void ShowTimer();
  void UpdateTimerText() const;
  void OnTimerEnded();
  void CallEndAction();

  Platform::Handle<MultiSwitch> _timerLabelMultiSwitch;
  Platform::Handle<Platform::Label> _timerText;
  Platform::Handle<TextSetter> _timerTextSetter;
  bool _canBeNegative = false;
  std::vector<std::string> _timerFormats;  // for days, hours, minutes and seconds

  // Set at run time, not by layouts.
  bool _wasSet = false;
  bool _isShown = false;
  double _endTimestamp = 0;
  Action _timerEndedAction;
  Platform::RoutineHandle _ticking;
};

}  // namespace Brannick::Ui
