/*
 * Implements the handles through which tweens are set up and controlled. A Tween shares its Motion
 * with the TweenSystem or with the sequence that contains it, so the handle can go away while the
 * motion lives on. A TweenSequence is a tween whose value is a list of parts: when progress is
 * applied to it, it works out its own time and advances the parts up to that time. Its duration is
 * updated with every insertion.
 */
#include "platform/animation/tween.h"

#include <algorithm>

#include "platform/animation/tween_motion.h"

namespace Platform {

Tween::Tween(std::unique_ptr<TweenedValue> value, float seconds)
    : _motion(std::make_shared<Motion>(std::move(value), seconds)) {
  TweenSystem& system = Runtime::Current().System<TweenSystem>();
  _motion->_order = system.NextOrder();
  system.Add(_motion);
}

void Tween::SetTarget(EngineObject& target) {
  _motion->_target.Point(&target);
}

Tween& Tween::SetOwner(EngineObject& owner) {
  _motion->_owner.Point(&owner);
  return *this;
}

Tween& Tween::SetDelay(float seconds) {
  // Negative and NaN delays become 0.
  _motion->_delay = seconds > 0 ? seconds : 0;
  return *this;
}

Tween& Tween::SetEase(Ease ease) {
  _motion->_ease = ease;
  // The two overloads replace each other's setting, so the last call decides.
  _motion->_curve = {};
  return *this;
}

Tween& Tween::SetEase(Curve curve) {
  _motion->_ease = Ease::Linear;
  _motion->_curve = std::move(curve);
  return *this;
}

Tween& Tween::SetUnscaled(bool isUnscaled) {
  _motion->_isUnscaled = isUnscaled;
  return *this;
}

Tween& Tween::SetRelative(bool isRelative) {
  _motion->_isRelative = isRelative;
  return *this;
}

Tween& Tween::SetLoops(int count, Loop loop) {
  // A negative count means endless, and 0 is raised to 1.
  _motion->_loops = count < 0 ? kEndless : std::max(count, 1);
  _motion->_loop = loop;
  return *this;
}

Tween& Tween::OnStart(Action action) {
  _motion->_onStart = std::move(action);
  return *this;
}

Tween& Tween::OnUpdate(Action action) {
  _motion->_onUpdate = std::move(action);
  return *this;
}

Tween& Tween::OnComplete(Action action) {
  _motion->_onComplete = std::move(action);
  return *this;
}

// A complete or killed tween is left as it is. A tween within a sequence isn't added to the
// system, since the sequence advances it.
Tween& Tween::Play() {
  if (_motion->_isComplete || _motion->_isKilled) return *this;
  _motion->_isPlaying = true;
  if (!_motion->_isInSequence) Runtime::Current().System<TweenSystem>().Add(_motion);
  return *this;
}

void Tween::Restart(bool withDelay) {
  if (!*this) return;
  Rewind();
  // The elapsed time includes the delay, so starting at its end skips it: with a delay of 2
  // seconds, the tween goes on from second 2.
  if (!withDelay) _motion->_elapsed = _motion->_delay;
  Play();
}

// The tween's actions may destroy this handle, so the local pointer keeps the tween's state alive.
void Tween::Complete() {
  const std::shared_ptr<Motion> motion = _motion;
  if (motion) motion->Complete();
}

void Tween::Kill(bool completes) {
  const std::shared_ptr<Motion> motion = _motion;
  if (!motion || motion->_isKilled) return;
  if (completes) motion->Complete();
  motion->Kill();
}

Tween::operator bool() const {
  return _motion && !_motion->_isKilled;
}

bool Tween::IsPlaying() const {
  return _motion && _motion->_isPlaying && !_motion->IsOrphaned();
}

void Tween::KillAllOf(const EngineObject& owner, bool completes) {
  for (const auto& motion : Runtime::Current().System<TweenSystem>().All()) {
    // A tween belongs to the object if it is either the owner or the target.
    if (motion->_owner.Target() != &owner && motion->_target.Target() != &owner) continue;
    if (completes) motion->Complete();
    motion->Kill();
  }
}

void Tween::KillAll() {
  for (const auto& motion : Runtime::Current().System<TweenSystem>().All())
    motion->Kill();
}

TweenedValue* Tween::Value() const {
  return _motion ? _motion->_value.get() : nullptr;
}

void Tween::SetDuration(float seconds) {
  _motion->_duration = seconds > 0 ? seconds : 0;
}

void Tween::Rewind() {
  _motion->Rewind();
}

// A sequence is a tween, too. The value that it changes is the elapsed time, and each change
// advances the parts of the sequence to that time.
class TweenSequence::Parts final : public TweenedValue {
 public:
  // The length is taken from the tween as it is now; later changes to its delay or loops don't
  // extend the sequence. A handle without a motion adds no part, but still stretches the sequence
  // to its begin.
  void Add(double begin, const std::shared_ptr<Motion>& motion) {
    _seconds = std::max(_seconds, begin + (motion ? motion->TotalSeconds() : 0));
    if (!motion) return;
    motion->_isInSequence = true;
    // Apply stops at the first part that begins later, so the parts must stay sorted. Those with
    // the same begin keep the order of insertion.
    const auto place = std::ranges::upper_bound(_parts, begin, {}, &Part::Begin);
    _parts.insert(place, {begin, motion});
  }
  double Seconds() const { return _seconds; }

  void Begin(bool /*isRelative*/) override { Rewind(); }
  void Apply(float progress) override {
    // At the end the exact length is used, so that rounding can't leave the last part unfinished.
    const double time = progress == 1 ? _seconds : _seconds * progress;
    // Time that runs backwards, as when a loop starts over, resets the parts, which then catch up
    // from their beginnings.
    if (time < _time) Rewind();
    _time = time;
    for (size_t i = 0; i < _parts.size(); ++i) {
      // Actions of a part may insert further parts and so move the vector's content. The copy
      // stays valid and keeps the motion alive.
      const Part part = _parts[i];
      if (part.Begin > time) return;
      if (part.Tween->_isComplete || part.Tween->_isKilled) continue;
      if (part.Tween->IsOrphaned()) {
        part.Tween->Kill();
      } else {
        // Passes just the missing time: at 3 seconds, a part that began at 1 and has elapsed 0.5
        // advances by 1.5.
        part.Tween->Advance(time - part.Begin - part.Tween->_elapsed);
      }
    }
  }
  void Release() override {
    for (const Part& part : _parts)
      part.Tween->Kill();
  }

 private:
  struct Part {
    double Begin;
    std::shared_ptr<Motion> Tween;
  };

  void Rewind() {
    _time = 0;
    for (const Part& part : _parts)
      part.Tween->Rewind();
  }

  std::vector<Part> _parts;
  double _seconds = 0;
  double _time = 0;
};

TweenSequence::TweenSequence() : Tween(std::make_unique<Parts>(), 0) {
  // An ease would distort the time of all parts, so the sequence itself runs evenly.
  SetEase(Ease::Linear);
}

TweenSequence::Parts& TweenSequence::Content() const {
  // The constructor always creates Parts as the value, so the cast holds.
  return static_cast<Parts&>(*_motion->_value);
}

TweenSequence& TweenSequence::Insert(float seconds, const Tween& tween) {
  Content().Add(std::max(seconds, 0.0F), tween._motion);
  _motion->_duration = static_cast<float>(Content().Seconds());
  return *this;
}

// The tween begins at the current end: after a part of 2 seconds, a tween of 3 seconds begins at 2
// and makes the length 5.
TweenSequence& TweenSequence::Append(const Tween& tween) {
  return Insert(static_cast<float>(Content().Seconds()), tween);
}

TweenSequence& TweenSequence::AppendCall(Action action) {
  return InsertCall(static_cast<float>(Content().Seconds()), std::move(action));
}

// A call is an empty sequence of no length whose start action is the call. The temporary handle
// may go, because the part shares its motion.
TweenSequence& TweenSequence::InsertCall(float seconds, Action action) {
  return Insert(seconds, TweenSequence().OnStart(std::move(action)));
}

}  // namespace Platform
