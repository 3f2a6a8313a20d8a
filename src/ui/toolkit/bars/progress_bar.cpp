#include "ui/toolkit/bars/progress_bar.h"

#include <algorithm>
#include <cmath>

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "ui/toolkit/looks/plate.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<ProgressBar, BasicProgressBar, DynamicProgressBar,
                           DynamicProgressBarThresholds>
    registered;
const Platform::DefaultClass<ProgressBar, BasicProgressBar> standardBar;

}  // namespace

float ProgressFraction(int64_t points, int64_t to, int64_t from) {
  if (to <= from) return points >= to ? 1 : 0;
  return std::clamp(static_cast<float>(points - from) / static_cast<float>(to - from), 0.0F, 1.0F);
}

std::string ProgressBar::Reading() const {
  return std::to_string(static_cast<int>(Value() * 100)) + "%";
}

void BasicProgressBar::CustomAwake() {
  ProgressBar::CustomAwake();
  if (_foregroundTransform) {
    for (Plate* const plate : _foregroundTransform->Object().GetAllInChildren<Plate>(true))
      plate->SetFillsBar();
  }
  if (!_wasSet) SetValue(_initialValue);
}

void BasicProgressBar::SetValue(float value) {
  const float shown = std::isnan(value) ? 0 : std::clamp(value, 0.0F, 1.0F);
  if (std::exchange(_wasSet, true) && shown == _value) return;
  _value = shown;
  Redraw();
}

void BasicProgressBar::Redraw() const {
  if (!_foregroundTransform) {
    return GLog::Warning("Cannot update progress bar value: _foregroundTransform is null", this);
  }
  _foregroundTransform->SetAnchorMax({_value, 1});
  _foregroundTransform->SetSizeDelta({});
  _foregroundTransform->SetAnchoredPosition({});
}

void BasicProgressBar::Describe(Platform::Fields& fields) {
  ProgressBar::Describe(fields);
  fields(FIELDS(_initialValue, _foregroundTransform));
}

void DynamicProgressBar::SetupValue(float currentValue, float targetValue, bool isAnimated) {
  _currentValue = currentValue;
  Show();
  SetupValue(targetValue, {.IsAnimated = isAnimated});
}

void DynamicProgressBar::SetupValue(float targetValue, Animation animation) {
  _animation = std::move(animation);
  if (_animation.IsAnimated && _currentValue != targetValue) return Start(targetValue);
  _progressAnimation.Kill();
  _currentValue = targetValue;
  Show();
  if (const Action onEnd = _animation.OnEnd) onEnd();
}

void DynamicProgressBar::Start(float targetValue) {
  if (_progressAnimation) {
    _progressAnimation.ChangeValues(_currentValue, targetValue, _animation.Duration);
  } else {
    _progressAnimation = Platform::Tween::Property(
        *this, &DynamicProgressBar::_currentValue,
        [](DynamicProgressBar& bar, float value) { bar._currentValue = value; }, targetValue,
        _animation.Duration);
  }
  _progressAnimation.SetUnscaled(_animation.IndependentTimeScale)
      .OnUpdate({this,
                 [this] {
                   Show();
                   if (const Action onUpdate = _animation.OnUpdate) onUpdate();
                 }})
      .OnComplete({this,
                   [this] {
                     if (const Action onEnd = _animation.OnEnd) onEnd();
                   }})
      .Play();
}

void DynamicProgressBar::Show() {
  SetupValue();
  if (_onProgressBarIsFullSwitch) _onProgressBarIsFullSwitch->SetState(_currentValue >= 1);
}

void DynamicProgressBar::Describe(Platform::Fields& fields) {
  BasicProgressBar::Describe(fields);
  fields.Optional(FIELDS(_onProgressBarIsFullSwitch));
}

void DynamicProgressBarThresholds::Setup(Progress progress, bool isAnimated, Action onUpdate) {
  _onShown = std::move(onUpdate);
  _maxValue = progress.MaxValue;
  auto& thresholds = progress.Thresholds;
  std::ranges::sort(thresholds);
  float target = progress.CurrentIndex;
  if (!thresholds.empty()) {
    const size_t next = std::min<size_t>(progress.CurrentIndex + 1, thresholds.size() - 1);
    if (thresholds[next] > 0) {
      target += static_cast<float>(progress.Target) / static_cast<float>(thresholds[next]);
    }
  }
  SetupValue(std::min(_maxValue, target), {.IsAnimated = isAnimated});
}

void DynamicProgressBarThresholds::SetupValue() {
  const float value = CurrentValue();
  const bool isAtEnd = std::abs(value - _maxValue) < 1e-5F * std::max(1.0F, _maxValue);
  SetValue(_setBarToFullOnMaxValue && isAtEnd ? 1 : std::fmod(value, 1.0F));
  if (const Action onShown = _onShown) onShown();
}

void DynamicProgressBarThresholds::Describe(Platform::Fields& fields) {
  DynamicProgressBar::Describe(fields);
  fields(FIELDS(_setBarToFullOnMaxValue));
}

}  // namespace Brannick::Ui
