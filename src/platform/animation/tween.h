#pragma once

#include <cmath>
#include <concepts>
#include <cstdint>
#include <functional>
#include <limits>
#include <memory>
#include <stdexcept>
#include <type_traits>
#include <utility>

#include "base/callback.h"
#include "platform/animation/curve.h"
#include "platform/animation/ease.h"
#include "platform/math/vector.h"
#include "platform/scene/engine_object.h"

namespace Platform {

// The value that a tween changes from a start to an end.
class TweenedValue {
 public:
  virtual ~TweenedValue() = default;
  // Called before the first step. Uses the current value as the start, unless another one was
  // given.
  virtual void Begin(bool isRelative) = 0;
  virtual void Apply(float progress) = 0;
  // Called when the tween is killed.
  virtual void Release() {}
};

template <class T>
class TweenedValueOf : public TweenedValue {
 public:
  explicit TweenedValueOf(T end) : _end(end), _last(end) {}

  void Change(T start, T end) {
    _start = start;
    _end = end;
    _hasStart = true;
  }
  void ChangeEnd(T end) {
    _end = end;
    _hasStart = false;
  }
  void Begin(bool isRelative) override {
    if (!_hasStart) _start = Read();
    _last = isRelative ? FromStart() : _end;
  }
  void Apply(float progress) override { Write(progress == 1 ? _last : Between(progress)); }

 protected:
  virtual T Read() const = 0;
  virtual void Write(T value) = 0;

 private:
  T FromStart() const {
    if constexpr (requires { _start + _end; }) {
      return static_cast<T>(_start + _end);
    } else {
      return _end;
    }
  }
  T Between(float progress) const {
    if constexpr (std::integral<T>) {
      const double from = static_cast<double>(_start);
      const double value = std::round(from + (static_cast<double>(_last) - from) * progress);
      if (!(value > static_cast<double>(std::numeric_limits<T>::min()))) {
        return std::numeric_limits<T>::min();
      }
      if (value >= static_cast<double>(std::numeric_limits<T>::max())) {
        return std::numeric_limits<T>::max();
      }
      return static_cast<T>(value);
    } else {
      return Lerp(_start, _last, progress);
    }
  }

  T _start{};
  T _end;
  T _last;
  bool _hasStart = false;
};

// Changes a value over time. Tweens are stepped once a frame before the routines, in the order of
// their creation. A tween plays as soon as it is created, even if nobody keeps this handle to it.
// The handle can be used to query, change and replay the tween, also after its end.
//
//   Tween::Property(group, &CanvasGroup::Alpha, &CanvasGroup::SetAlpha, 0, 0.3F)
//       .SetEase(_curve)
//       .OnComplete({this, &Popup::Hide});
//
// A tween goes on while its target is inactive, and ends without completion when the target is
// destroyed. Its actions must not own the handle, since neither would ever be freed.
class Tween {
 public:
  using Action = Base::Callback<void()>;
  enum class Loop : uint8_t {
    Restart,
    Return,     // every other repetition runs backwards
    Increment,  // each repetition begins where the last one ended
  };
  static constexpr int kEndless = -1;

  Tween() = default;

  // Changes any number, vector or colour, which the caller's functions read and write.
  template <class Get, class Set, class T = std::decay_t<std::invoke_result_t<Get>>>
  static Tween To(Get get, Set set, std::type_identity_t<T> end, float seconds) {
    class Value final : public TweenedValueOf<T> {
     public:
      Value(Get get, Set set, T end)
          : TweenedValueOf<T>(end), _get(std::move(get)), _set(std::move(set)) {}

     private:
      T Read() const override { return _get(); }
      void Write(T value) override { _set(value); }

      Get _get;
      Set _set;
    };
    return Tween(std::make_unique<Value>(std::move(get), std::move(set), end), seconds);
  }
  // Changes a property of an object or component, or any other value that the functions read from
  // the target and write to it. The tween ends when the target is destroyed.
  template <class Target, class Get, class Set,
            class T = std::decay_t<std::invoke_result_t<Get, const Target&>>>
  static Tween Property(Target& target, Get get, Set set, std::type_identity_t<T> end,
                        float seconds) {
    Target* const object = &target;
    Tween tween =
        To([object, get]() -> T { return std::invoke(get, std::as_const(*object)); },
           [object, set](const T& value) { std::invoke(set, *object, value); }, end, seconds);
    tween.SetTarget(target);
    return tween;
  }

  // The tween also ends, without completion, when its owner is destroyed.
  Tween& SetOwner(EngineObject& owner);
  Tween& SetDelay(float seconds);
  Tween& SetEase(Ease ease);  // OutQuad by default
  Tween& SetEase(Curve curve);
  // Ignores the game's time scale.
  Tween& SetUnscaled(bool isUnscaled = true);
  // The end value is an offset from the start.
  Tween& SetRelative(bool isRelative = true);
  Tween& SetLoops(int count, Loop loop = Loop::Restart);

  // Each call replaces the previous action. An empty action removes it.
  Tween& OnStart(Action action);   // after the delay
  Tween& OnUpdate(Action action);  // after each step
  Tween& OnComplete(Action action);

  // After its end, a tween only plays again if it was rewound or given new values.
  Tween& Play();
  // Plays from the start.
  void Restart(bool withDelay = true);
  // Jumps to the end and calls the OnComplete action at once. Does nothing after the end.
  void Complete();
  // Ends the tween for good, at its current value or at its end value.
  void Kill(bool completes = false);

  // New values rewind the tween, even if its own OnComplete action sets them. T must be the type of
  // the value that the tween changes.
  template <class T>
  Tween& ChangeValues(T start, std::type_identity_t<T> end) {
    ValueAs<T>().Change(start, end);
    Rewind();
    return *this;
  }
  template <class T>
  Tween& ChangeValues(T start, std::type_identity_t<T> end, float seconds) {
    SetDuration(seconds);
    return ChangeValues(start, end);
  }
  // Sets only the end. The tween starts from the value that it finds when it begins.
  template <class T>
  Tween& ChangeEnd(T end, float seconds) {
    ValueAs<T>().ChangeEnd(end);
    SetDuration(seconds);
    Rewind();
    return *this;
  }

  // Whether the handle refers to a tween that was not killed.
  explicit operator bool() const;
  // Also returns true during the delay.
  bool IsPlaying() const;

  // Kills the tweens that belong to the owner or change one of its values.
  static void KillAllOf(const EngineObject& owner, bool completes = false);
  static void KillAll();

  class Motion;

 protected:
  Tween(std::unique_ptr<TweenedValue> value, float seconds);

  std::shared_ptr<Motion> _motion;

 private:
  friend class TweenSequence;

  template <class T>
  TweenedValueOf<T>& ValueAs() {
    auto* const value = dynamic_cast<TweenedValueOf<T>*>(Value());
    if (!value) throw std::invalid_argument("The tween changes a value of another type");
    return *value;
  }
  TweenedValue* Value() const;
  void SetTarget(EngineObject& target);
  void SetDuration(float seconds);
  void Rewind();
};

// Plays tweens and actions at set times, as one tween. The added tweens then belong to the
// sequence, and can't be played on their own any more. With Loop::Restart, each repetition plays
// all of them again.
class TweenSequence : public Tween {
 public:
  TweenSequence();

  // The Append functions add a tween or an action after everything else, the Insert functions at a
  // given time.
  TweenSequence& Append(const Tween& tween);
  TweenSequence& Insert(float seconds, const Tween& tween);
  TweenSequence& AppendCall(Action action);
  TweenSequence& InsertCall(float seconds, Action action);

 private:
  class Parts;
  Parts& Content() const;
};

}  // namespace Platform
