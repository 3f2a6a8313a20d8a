/*
 * Resolves the tracks of a clip to components once, in the constructor, and then works on these
 * bindings. In a frame, Advance moves the time, Apply writes the curve values at that time, and
 * TakeEvent hands out at most one due event. The time and the index of the next event are shared:
 * a looping clip wraps only after its last event was taken, and a clip that doesn't loop ends only
 * when no events are left.
 */
#include "platform/animation/clip_player.h"

#include <algorithm>
#include <cmath>

#include "platform/animation/animator.h"
#include "platform/animation/animator_system.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"

namespace Platform {
namespace {

// The sum of the frame times may miss a duration by a rounding error.
constexpr float kTolerance = 1e-5F;

// Walks down one child per path segment: "a/b" looks for "a", then for "b" within it. An empty
// path gives the object itself, a missing child gives null.
GameObject* FindByPath(GameObject& object, std::string_view path) {
  GameObject* found = &object;
  while (found && !path.empty()) {
    const size_t end = std::min(path.find('/'), path.size());
    found = found->FindChild(path.substr(0, end));
    path.remove_prefix(std::min(end + 1, path.size()));
  }
  return found;
}

Component* FindComponent(const GameObject& object, const ClassInfo& type) {
  for (const auto& component : object.Components()) {
    if (type.IsInstance(*component)) return component.get();
  }
  return nullptr;
}

}  // namespace

ClipPlayer::ClipPlayer(GameObject& object, const AnimationClip& clip)
    : _clip(&clip),
      _speedParameter(clip.SpeedParameter.empty() ? 0 : Animator::Hash(clip.SpeedParameter)) {
  for (const ClipTrack& track : clip.Tracks)
    Bind(object, track);
}

// A target that is preset in the track takes precedence over the lookup by path and class. The
// value found here becomes the binding's original, which Apply blends from and Restore writes
// back. Bindings point to the curves within the clip, so its tracks must stay in place as long as
// the player is used.
void ClipPlayer::Bind(GameObject& object, const ClipTrack& track) {
  GameObject* const target = FindByPath(object, track.Object);
  if (target && track.Component == "GameObject" && track.Field == "active") {
    _bindings.push_back({.Target = target,
                         .Field = nullptr,
                         .Values = &track.Values,
                         .Original = target->IsActive() ? 1.0F : 0.0F,
                         .IsOwnObject = target == &object});
    return;
  }
  Component* component = track.Target.Get();
  if (!component) {
    const ClassInfo* const type = ClassInfo::Find(track.Component);
    component = target && type ? FindComponent(*target, *type) : nullptr;
  }
  const AnimatedField* const field =
      component ? component->Description().FindAnimated(track.Field) : nullptr;
  if (!field) {
    AnimatorSystem::ReportOnce("Clip \"" + _clip->Name + "\" of \"" + object.Name() +
                                   "\" animates \"" + track.Object + "\" " + track.Component + "." +
                                   track.Field + ", which doesn't exist",
                               object);
    return;
  }
  _bindings.push_back({component, field, &track.Values, field->Get(*component)});
  if (component->Class().Hooks().AnimationApplied &&
      std::ranges::find(_listeners, component) == _listeners.end()) {
    _listeners.emplace_back(component);
  }
}

// A clip without duration counts as finished. The limit matters for looping clips, whose time may
// pass the duration while events are pending.
float ClipPlayer::NormalizedTime() const {
  return _clip->Duration > 0 ? std::min(_time / _clip->Duration, 1.0F) : 1;
}

void ClipPlayer::Start() {
  ++_run;
  _time = 0;
  _nextEvent = 0;
  _isPlaying = _isFresh = true;
  _isHeld = _hasEnded = false;
}

void ClipPlayer::Stop() {
  ++_run;
  _isPlaying = false;
}

void ClipPlayer::MoveTo(float normalizedTime, bool isHeld) {
  Start();
  _isHeld = isHeld;
  _time = std::clamp(normalizedTime, 0.0F, 1.0F) * _clip->Duration;
  const auto& events = _clip->Events;
  // Events at the target time itself are still raised; the tolerance keeps a rounding error from
  // skipping them.
  const auto next = std::ranges::lower_bound(events, _time - kTolerance, {}, &ClipEvent::Time);
  _nextEvent = static_cast<uint32_t>(next - events.begin());
  const bool isAtEnd = normalizedTime >= 1;
  // With a duration of 2 and events at 0.5 and 1.5, a move to the end finds no event from 2 on, so
  // the index steps back to the one at 1.5.
  if (isAtEnd && next == events.end() && !events.empty()) --_nextEvent;
}

void ClipPlayer::Advance(float seconds) {
  if (_isHeld) return;
  const float duration = _clip->Duration;
  _time += seconds;
  if (_time + kTolerance < duration) return;
  if (!_clip->IsLooping) {
    // While a looping clip still has events to raise, neither branch runs and the time goes on
    // beyond the duration. Once they are taken, a time of 2.3 with a duration of 1 wraps to 0.3.
    _time = duration;
  } else if (_nextEvent >= _clip->Events.size()) {
    _time = duration > 0 ? std::fmod(_time, duration) : 0;
    _nextEvent = 0;
  }
}

void ClipPlayer::Apply(float weight) {
  const float time = std::min(_time, _clip->Duration);
  for (Binding& binding : _bindings) {
    // A new binding holds a piece that ends before it begins, so the first call looks one up.
    // Later calls search again only when the time leaves the piece.
    if (!binding.Current.Contains(time)) binding.Current = binding.Values->PieceAt(time);
    float value = binding.Current.At(time);
    if (weight != 1) value = Lerp(binding.Original, value, weight);
    // A clip that jumps to its end because its object was deactivated must not activate it again.
    if (!binding.IsOwnObject || value <= 0.5F) Write(binding, value);
  }
}

void ClipPlayer::Finish(float weight) {
  if (_isHeld || _clip->IsLooping || _time >= _clip->Duration) return;
  _time = _clip->Duration;
  Apply(weight);
}

void ClipPlayer::Restore() {
  for (const Binding& binding : _bindings)
    Write(binding, binding.Original);
}

// Skips targets that no longer exist. Bind leaves the field null just for game objects, which is
// what makes both casts valid.
void ClipPlayer::Write(const Binding& binding, float value) {
  EngineObject* const target = binding.Target.Target();
  if (!target) return;
  if (binding.Field) {
    binding.Field->Set(static_cast<Component&>(*target), value);
  } else {
    static_cast<GameObject&>(*target).SetActive(value > 0.5F);
  }
}

void ClipPlayer::CollectListeners(std::vector<Handle<Component>>& into) const {
  for (const Handle<Component>& listener : _listeners) {
    if (std::ranges::find(into, listener) == into.end()) into.push_back(listener);
  }
}

const ClipEvent* ClipPlayer::TakeEvent() {
  // The first call after a start or move only clears the fresh flag, so events begin one call
  // later.
  if (std::exchange(_isFresh, false) || _isHeld) return nullptr;
  const bool isAtEnd = _time + kTolerance >= _clip->Duration;
  if (_nextEvent < _clip->Events.size()) {
    const ClipEvent& event = _clip->Events[_nextEvent];
    // At the end, the remaining events are due whatever their times are, so none is lost.
    if (!isAtEnd && event.Time > _time + kTolerance) return nullptr;
    ++_nextEvent;
    return &event;
  }
  _hasEnded = isAtEnd && !_clip->IsLooping;
  return nullptr;
}

void ClipPlayer::EventAdded(size_t index) {
  // Keeps the same event next: if event 2 is next and one is inserted at 1, the index becomes 3.
  // An event inserted exactly at the index is itself the next one.
  if (index < _nextEvent) ++_nextEvent;
}

}  // namespace Platform
