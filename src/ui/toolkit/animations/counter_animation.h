#pragma once

#include <cstdint>

#include "base/callback.h"
#include "platform/animation/tween.h"

namespace Brannick::Ui {

// Counts from the current number to another one. Stops when this object is destroyed.
class CounterAnimation {
 public:
  struct Actions {
    Base::Callback<void(int64_t)> OnUpdate = {};  // called after each step
    Base::Callback<void()> OnComplete = {};
  };

  CounterAnimation() = default;
  CounterAnimation(const CounterAnimation&) = delete;
  CounterAnimation& operator=(const CounterAnimation&) = delete;
  ~CounterAnimation() { _counterAnimation.Kill(); }

  void Update(int64_t endValue, float seconds, Actions actions);
  // Jumps to the end.
  void Complete() { _counterAnimation.Complete(); }

  int64_t CurrentAmount() const { return _currentAmount; }
  // Stops the animation and sets the number.
  void SetCurrentAmount(int64_t amount) {
    _counterAnimation.Kill();
    _currentAmount = amount;
  }

 private:
  int64_t _currentAmount = 0;
  Platform::Tween _counterAnimation;
};

}  // namespace Brannick::Ui
