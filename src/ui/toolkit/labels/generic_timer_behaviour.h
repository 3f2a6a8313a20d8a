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

// Counts down to a time of the server. Then it hides, unless it may go on below zero, and does what
// it was told to. It counts on while its screen is hidden.
class GenericTimerBehaviour : public SceneObject {
 public:
  using Action = Base::Callback<void()>;

  // The end in seconds, as the server counts them. What is over already acts inside the call.
  void SetTimer(double endTimestamp, Action timerEndedAction = {});
  // Without ending it: it counts on, unseen, until it is set anew.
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
  void Act();

  Platform::Handle<MultiSwitch> _timerLabelMultiSwitch;
  Platform::Handle<Platform::Label> _timerText;
  Platform::Handle<TextSetter> _timerTextSetter;
  bool _canBeNegative = false;
  std::vector<std::string> _timerFormats;  // for days, hours, minutes and seconds

  // At run time.
  bool _wasSet = false;
  bool _isShown = false;
  double _endTimestamp = 0;
  Action _timerEndedAction;
  Platform::RoutineHandle _ticking;
};

}  // namespace Brannick::Ui
