#pragma once

#include <string>
#include <vector>

#include "platform/animation/tween.h"
#include "platform/frame/routine.h"
#include "platform/scene/component.h"
#include "platform/scene/handle.h"

namespace Platform {

struct AnimatedField;

// A value that clips could animate too, "alpha" or "localScale.X", and where it is led.
// "localScale" stands for all its parts.
struct TweenedField {
  std::string Name;
  float End = 1;

  void Describe(Fields& fields);
};

// Plays a tween that a layout describes. Unless that says something else, it fades its object in.
//
//   TweenAnimation { _values: [{ Name: "localScale", End: 1.2 }], _delay: 0.5, _ease: OutBack }
class TweenAnimation : public Component {
 public:
  // From the start: what the values were when it first played, or what they were set to since.
  void Restart(bool withDelay = true);
  // From where it is to its end, or back to its start.
  void PlayForwards() { Lead(1); }
  void PlayBackwards() { Lead(0); }

  // Whether it has ever played.
  bool HasBegun() const { return static_cast<bool>(_tween); }
  bool IsPlaying() const { return _tween.IsPlaying(); }
  float Duration() const { return _duration; }
  // Counts from the next restart on.
  float Delay() const { return _delay; }
  void SetDelay(float seconds) { _delay = seconds; }

  void OnEnabled() override;
  void Describe(Fields& fields) override;

 private:
  struct Number {
    Handle<Component> Owner;
    const AnimatedField* Field;
    float Start;
    float Last;  // that was shown
    float End;
  };

  void FindNumbers();
  void TakeStarts();
  void Lead(float end);
  void Play(float start, float end, float delay);
  float Progress() const { return _progress; }
  void Show(float progress);

  std::vector<TweenedField> _values{{"alpha", 1}};
  float _duration = 1;
  float _delay = 0;
  Ease _ease = Ease::OutQuad;
  bool _isUnscaled = false;
  bool _playsWhenEnabled = true;

  // At run time.
  std::vector<Number> _numbers;
  float _progress = 0;
  Tween _tween;
};

// The tweens that brought an object and what is below it play backwards, and it is destroyed.
// Nobody presses anything on it meanwhile.
Routine LeaveAsItCame(GameObject& object);

}  // namespace Platform
