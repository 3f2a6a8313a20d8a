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

// How much is done of the way from one number of points to another, from 0 to 1. Where there is no
// way, whoever has the points has arrived.
float PartOfWay(int64_t points, int64_t to, int64_t from = 0);

// Shows how much of something there is, from 0 to 1.
class ProgressBar : public ExtendedBehaviour, public Platform::IReadable {
 public:
  virtual float Value() const = 0;
  virtual void SetValue(float value) = 0;

  std::string Reading() const override;
};

// As the width of a rectangle within its frame.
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

  // At run time: neither scenes nor copies know of it.
  float _value = 0;
  bool _wasSet = false;
};

// Moves to its values.
class DynamicProgressBar : public BasicProgressBar {
 public:
  using Action = Base::Callback<void()>;
  struct Animation {
    bool IsAnimated = true;
    Action OnUpdate = {};  // after each step
    Action OnEnd = {};
    float Duration = 1;
    bool IndependentTimeScale = false;
  };

  // From one value to another.
  void SetupValue(float currentValue, float targetValue, bool isAnimated);
  // From where it is.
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

  // At run time.
  float _currentValue = 0;
  Animation _animation;
  Platform::Tween _progressAnimation;
};

// Fills once for each level.
class DynamicProgressBarThresholds : public DynamicProgressBar {
 public:
  struct Progress {
    uint16_t CurrentIndex = 0;  // the level reached
    uint16_t MaxValue = 0;      // the last level
    int64_t Target = 0;         // the points of the player
    std::vector<uint32_t> Thresholds = {};
  };

  // The callback comes with every value that is shown.
  void Setup(Progress progress, bool isAnimated, Action onUpdate = {});
  // Levels, with the way to the next one as a fraction.
  float CurrentProgressValue() const { return CurrentValue(); }

  void Describe(Platform::Fields& fields) override;

 protected:
  using DynamicProgressBar::SetupValue;
  void SetupValue() override;

 private:
  bool _setBarToFullOnMaxValue = false;

  // At run time.
  float _maxValue = 0;
  Action _onShown;
};

}  // namespace Brannick::Ui
