#pragma once

#include <string>
#include <vector>

#include "platform/animation/tween.h"
#include "platform/frame/routine.h"
#include "platform/scene/component.h"
#include "platform/scene/handle.h"

namespace Platform {

struct AnimatedField;

// The name of a number that clips could also animate, such as "alpha" or "localScale.X", and its
// value at the end of the tween. "localScale" stands for all components of the scale.
struct TweenedField {
  std::string Name;
  float End = 1;

  void Describe(Fields& fields);
};

// Plays a tween that a layout describes. By default, it fades its object in.
//
//   TweenAnimation { _values: [{ Name: "localScale", End: 1.2 }], _delay: 0.5, _ease: OutBack }
class TweenAnimation : public Component {
 public:
  // Plays from the beginning. Each number starts from its value before the first run, or from the
  // value that other code has set since.
  void Restart(bool withDelay = true);
  // PlayForwards plays from the current state to the end, PlayBackwards back to the start.
  void PlayForwards() { Lead(1); }
  void PlayBackwards() { Lead(0); }

  // Whether it has ever played.
  bool HasBegun() const { return static_cast<bool>(_tween); }
  bool IsPlaying() const { return _tween.IsPlaying(); }
  float Duration() const { return _duration; }
  // A new delay is used from the next start on.
  float Delay() const { return _delay; }
  void SetDelay(float seconds) { _delay = seconds; }

  void OnEnabled() override;
  void Describe(Fields& fields) override;

 private:
  struct Number {
    Handle<Component> Owner;
    const AnimatedField* Field;
    float Start;
    float Last;  // the value that this animation last set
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

  // Set at run time, not by layouts.
  std::vector<Number> _numbers;
  float _progress = 0;
  Tween _tween;
};

// Plays the TweenAnimations of an object and its descendants backwards, and then destroys the
// object. Meanwhile, the object ignores touches.
Routine PlayBackwardsAndDestroy(GameObject& object);

}  // namespace Platform
