#pragma once

#include <cstdint>
#include <vector>

#include "app/contract/extended_behaviour.h"
#include "base/callback.h"
#include "platform/animation/tween.h"
#include "platform/scene/handle.h"
#include "platform/ui/readable.h"

namespace Platform {
class RectTransform;
}

namespace Brannick::Ui {

class MultiSwitch;

// Returns how far `points` has come on the way from `from` to `to`, from 0 to 1. If `to` isn't
// above `from`, the result is 1 if `points` has reached `to`, otherwise 0.
float ProgressFraction(int64_t points, int64_t to, int64_t from = 0);

// Shows a value from 0 to 1.
class ProgressBar : public ExtendedBehaviour, public Platform::IReadable {
 public:
  virtual float Value() const = 0;
  virtual void SetValue(float value) = 0;

  std::string Reading() const override;
};

// Shows the value as the width of a rectangle within its frame.
class BasicProgressBar : public ProgressBar {
 public:
  float Value() const override { return _value; }
  void SetValue(float value) override;

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  void Redraw() const;

  float _initialValue = 0;
  Platform::Handle<Platform::RectTransform> _foregroundTransform;

  // Set at run time, not by layouts.
  float _value = 0;
  bool _wasSet = false;
};

// A bar that can move to a new value.
class DynamicProgressBar : public BasicProgressBar {
 public:
  using Action = Base::Callback<void()>;
  struct Animation {
    bool IsAnimated = true;
    Action OnUpdate = {};  // called after each step
    Action OnEnd = {};
    float Duration = 1;
    bool IndependentTimeScale = false;
  };

  // Starts at `currentValue`.
  void SetupValue(float currentValue, float targetValue, bool isAnimated);
  // Starts at the value that is shown.
  void SetupValue(float targetValue, Animation animation);

  float CurrentValue() const { return _currentValue; }
  float Duration() const { return _animation.Duration; }

  void Describe(Platform::Fields& fields) override;

 protected:
  // Shows the current value.
  virtual void SetupValue() { SetValue(_currentValue); }

 private:
  void Show();
  void Start(float targetValue);

  Platform::Handle<MultiSwitch> _onProgressBarIsFullSwitch;

  // Set at run time, not by layouts.
  float _currentValue = 0;
  Animation _animation;
  Platform::Tween _progressAnimation;
};

// A bar that fills up once for each level.
class DynamicProgressBarThresholds : public DynamicProgressBar {
 public:
  struct Progress {
    uint16_t CurrentIndex = 0;  // the level reached
    uint16_t MaxValue = 0;      // the last level
    int64_t Target = 0;         // the points of the player
    std::vector<uint32_t> Thresholds = {};
  };

  // `onUpdate` is called after each value that is shown.
  void Setup(Progress progress, bool isAnimated, Action onUpdate = {});
  // The level, plus the progress to the next one as a fraction.
  float CurrentProgressValue() const { return CurrentValue(); }

  void Describe(Platform::Fields& fields) override;

 protected:
  using DynamicProgressBar::SetupValue;
  void SetupValue() override;

 private:
  bool _setBarToFullOnMaxValue = false;

  // Set at run time, not by layouts.
  float _maxValue = 0;
  Action _onShown;
};

}  // namespace Brannick::Ui
