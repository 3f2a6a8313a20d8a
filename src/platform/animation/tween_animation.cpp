/*
 * Drives several component values with a single tween of one progress number between 0 and 1.
 * Restart and Lead find the numbers on first use and give a range to Play, which creates or reuses
 * the tween. Each step of the tween calls Show, which writes the numbers whose component still
 * exists. _progress keeps the place reached, so a run can turn round midway.
 */
#include "platform/animation/tween_animation.h"

#include <algorithm>
#include <cmath>

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas_group.h"

namespace Platform {
namespace {

const Registered<TweenAnimation> registered;

// The index is valid, since a field that starts with the name without being equal to it is longer.
// "localScale" means "localScale.X", but not "localScaleX".
bool Means(const std::string& name, std::string_view field) {
  return field == name || (field.starts_with(name) && field[name.size()] == '.');
}

}  // namespace

void TweenedField::Describe(Fields& fields) {
  fields(FIELDS(Name, End));
}

void TweenAnimation::FindNumbers() {
  for (const TweenedField& value : _values) {
    for (const auto& component : Object().Components()) {
      const Platform::Description& description = component->Description();
      for (const AnimatedField& field : description.Animated) {
        const bool isReplaced = description.FindAnimated(field.Name) != &field;
        if (isReplaced || !Means(value.Name, field.Name)) continue;
        const float start = field.Get(*component);
        _numbers.push_back({component.get(), &field, start, start, value.End});
      }
    }
  }
}

void TweenAnimation::TakeStarts() {
  for (Number& number : _numbers) {
    if (!number.Owner) continue;
    const float value = number.Field->Get(*number.Owner);
    // A value other than the one last set came from other code and becomes the new start. After a
    // run from 0 to 1, an untouched 1 keeps the start at 0.
    if (value != number.Last) number.Start = value;
  }
}

void TweenAnimation::Restart(bool withDelay) {
  if (_numbers.empty()) FindNumbers();
  TakeStarts();
  // Puts the numbers at their starts now, since the tween applies nothing during the delay.
  Show(0);
  Play(0, 1, withDelay ? _delay : 0);
}

void TweenAnimation::Lead(float end) {
  if (_numbers.empty()) FindNumbers();
  Play(_progress, end, _progress == 0 ? _delay : 0);
}

void TweenAnimation::Play(float start, float end, float delay) {
  // Keeps the pace when only a part of the way is left: from 0.25 to 0 with a duration of 2 takes
  // 0.5 seconds.
  const float seconds = _duration * std::abs(end - start);
  if (!_tween) {
    _tween = Tween::Property(*this, &TweenAnimation::Progress, &TweenAnimation::Show, end, seconds);
  }
  _tween.SetDelay(delay).SetEase(_ease).SetUnscaled(_isUnscaled);
  _tween.ChangeValues(start, end, seconds).Play();
}

void TweenAnimation::Show(float progress) {
  _progress = progress;
  for (Number& number : _numbers) {
    if (!number.Owner) continue;
    const float value = progress == 1 ? number.End : Lerp(number.Start, number.End, progress);
    number.Field->Set(*number.Owner, value);
    // Read back, because a setter may store something other than it was given, which TakeStarts
    // would mistake for a change by other code.
    number.Last = number.Field->Get(*number.Owner);
  }
  Object().Tell(&HookSet::AnimationApplied, &Component::OnAnimationApplied);
}

void TweenAnimation::OnEnabled() {
  if (_playsWhenEnabled) Restart();
}

void TweenAnimation::Describe(Fields& fields) {
  Component::Describe(fields);
  fields(FIELDS(_values, _duration, _delay, _ease, _isUnscaled, _playsWhenEnabled));
  fields.Call("Restart", &TweenAnimation::Restart);
  fields.Call("PlayForwards", &TweenAnimation::PlayForwards);
  fields.Call("PlayBackwards", &TweenAnimation::PlayBackwards);
}

Routine PlayBackwardsAndDestroy(GameObject& object) {
  // The object may be destroyed during the wait, so the reference can't be relied on after it.
  const Handle<GameObject> leaving(&object);
  object.GetOrAdd<CanvasGroup>().SetBlocksRayCasts(false);
  float seconds = 0;
  for (auto* const animation : object.GetAllInChildren<TweenAnimation>(true)) {
    animation->PlayBackwards();
    seconds = std::max(seconds, animation->Duration());
  }
  co_await WaitRealSeconds(seconds);
  Destroy(leaving.Get());
}

}  // namespace Platform
