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

// What a tween leads from a start to an end.
class TweenedValue {
 public:
  virtual ~TweenedValue() = default;
  // Before the first step: takes the value as it is for the start, unless one was given.
  virtual void Begin(bool isRelative) = 0;
  virtual void Apply(float progress) = 0;
  // The tween was ended for good.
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

// A change over time, stepped once a frame before the routines; tweens step in the order of their
// making. It plays from its making on, whether or not anybody keeps this handle to it, and with a
// handle it can be asked, changed and played again after its end.
//
//   Tween::Property(group, &CanvasGroup::Alpha, &CanvasGroup::SetAlpha, 0, 0.3F)
//       .SetEase(_curve)
//       .OnComplete({this, &Popup::Hide});
//
// It goes on while its target is inactive, and ends without completion when the target is gone.
// Its callbacks must not keep the handle itself, or neither ever goes.
class Tween {
 public:
  using Action = Base::Callback<void()>;
  enum class Loop : uint8_t {
    Restart,
    Return,     // every other pass leads back
    Increment,  // each pass begins where the last one ended
  };
  static constexpr int kEndless = -1;

  Tween() = default;

  // Any number, vector or colour, read and written by functions of the caller's.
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
  // A value of an object or component, with which the tween ends: a property, or whatever functions
  // read from the target and write to it.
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

  // For whom it plays: it also ends, without completion, when the owner is gone.
  Tween& SetOwner(EngineObject& owner);
  Tween& SetDelay(float seconds);
  Tween& SetEase(Ease ease);  // at first OutQuad
  Tween& SetEase(Curve curve);
  // Runs on when the game's time is scaled or stands still.
  Tween& SetUnscaled(bool isUnscaled = true);
  // The end is a distance from the start.
  Tween& SetRelative(bool isRelative = true);
  Tween& SetLoops(int count, Loop loop = Loop::Restart);

  // Each replaces the one before; an empty one removes it.
  Tween& OnStart(Action action);   // after the delay
  Tween& OnUpdate(Action action);  // after each step
  Tween& OnComplete(Action action);

  // After its end only when it was rewound or given new values.
  Tween& Play();
  // From the start.
  void Restart(bool withDelay = true);
  // Jumps to the end; the completion runs inside the call. Does nothing after the end.
  void Complete();
  // Ends it for good, where it is or at its end.
  void Kill(bool completes = false);

  // New values rewind it, also from inside its own completion. T must be the type of the value.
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
  // Starts from where the value is then.
  template <class T>
  Tween& ChangeEnd(T end, float seconds) {
    ValueAs<T>().ChangeEnd(end);
    SetDuration(seconds);
    Rewind();
    return *this;
  }

  // Whether there is one that was not killed.
  explicit operator bool() const;
  // Also during its delay.
  bool IsPlaying() const;

  // Those that play for the owner, or lead a value of it.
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
    if (!value) throw std::invalid_argument("The tween leads a value of another type");
    return *value;
  }
  TweenedValue* Value() const;
  void SetTarget(EngineObject& target);
  void SetDuration(float seconds);
  void Rewind();
};

// Plays tweens and calls at set times as one tween, which they then belong to: they can no longer
// be played on their own. Passes always begin anew.
class TweenSequence : public Tween {
 public:
  TweenSequence();

  // After all that is there, or at a time of its own.
  TweenSequence& Append(const Tween& tween);
  TweenSequence& Insert(float seconds, const Tween& tween);
  TweenSequence& AppendCall(Action action);
  TweenSequence& InsertCall(float seconds, Action action);

 private:
  class Parts;
  Parts& Content() const;
};

}  // namespace Platform
