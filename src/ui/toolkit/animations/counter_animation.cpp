#include "ui/toolkit/animations/counter_animation.h"

namespace Brannick::Ui {

void CounterAnimation::Update(int64_t endValue, float seconds, Actions actions) {
  _counterAnimation.Kill();
  if (endValue == _currentAmount) {
    if (actions.OnComplete) actions.OnComplete();
    return;
  }
  _counterAnimation =
      Platform::Tween::To([this] { return _currentAmount; },
                          [this](int64_t amount) { _currentAmount = amount; }, endValue, seconds)
          .OnUpdate([this, onUpdate = std::move(actions.OnUpdate)] {
            if (onUpdate) onUpdate(_currentAmount);
          })
          .OnComplete(std::move(actions.OnComplete));
}

}  // namespace Brannick::Ui
