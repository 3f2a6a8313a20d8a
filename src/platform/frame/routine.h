#pragma once

#include <coroutine>
#include <cstdint>
#include <exception>
#include <memory>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "base/liveness.h"
#include "platform/frame/frame_time.h"

// Timed routines: functions that wait in the middle and go on in a later frame.
//
//   Routine Door::Open(float seconds) {
//     _opening = true;                      // runs inside the call that starts the routine
//     co_await WaitSeconds(seconds);
//     Routine fade = FadeOut(_lock);        // a nested routine, run in this one's place
//     co_await fade;
//   }
//
// g++ 12 destroys some temporaries of a co_await expression twice: those that it makes for a
// capturing lambda or a braced record. So only waits that own nothing may be written inside the
// expression. Everything else gets a name first, as `fade` does above. The compiler refuses waits
// that break this rule, and a test of the project finds braces deeper inside the expression.
namespace Platform {

class RoutineRun;
class RoutineScheduler;
class RoutinePromise;

// The body of a routine. It does nothing until a scheduler starts it or a routine awaits it.
class [[nodiscard]] Routine {
 public:
  Routine() = default;
  explicit Routine(RoutinePromise& promise) : _promise(&promise) {}
  Routine(Routine&& other) noexcept : _promise(std::exchange(other._promise, nullptr)) {}
  Routine& operator=(Routine&& other) noexcept;
  ~Routine();

 private:
  friend class RoutineScheduler;
  friend class RoutinePromise;

  RoutinePromise* _promise = nullptr;
};

// Refers to a started routine. Handles may be copied, and kept after the routine has ended.
class RoutineHandle {
 public:
  RoutineHandle() = default;

  // Whether the handle refers to a routine, running or not.
  explicit operator bool() const { return _run != nullptr; }
  bool IsRunning() const;

  // Ends the routine at once, or at its next wait if it is called from inside the routine.
  void Stop() const;

  bool operator==(const RoutineHandle&) const = default;

 private:
  friend class RoutineScheduler;
  friend class RoutinePromise;
  explicit RoutineHandle(std::shared_ptr<RoutineRun> run) : _run(std::move(run)) {}

  std::shared_ptr<RoutineRun> _run;
};

// Owns routines, which end silently when the owner stops them or is destroyed.
class RoutineOwner {
 public:
  RoutineOwner() = default;
  RoutineOwner(const RoutineOwner&) = delete;
  RoutineOwner& operator=(const RoutineOwner&) = delete;
  ~RoutineOwner() { StopRoutines(); }

  void StopRoutines();

 private:
  friend class RoutineScheduler;
  RoutineRun* _newest = nullptr;
};

// What a routine can wait for. A wait begins when it is awaited. It is asked at once, and then once
// a frame, whether to keep waiting. Any type with `bool ShouldWait()` can be awaited, too.

class WaitFrames {
 public:
  explicit WaitFrames(int64_t frames) : _frames(frames) {}
  void Begin(const FrameTime& time) { _end = time.FrameCount + _frames; }
  bool ShouldWait(const FrameTime& time) const { return time.FrameCount < _end; }

 private:
  int64_t _frames;
  int64_t _end = 0;
};

struct NextFrame : WaitFrames {
  NextFrame() : WaitFrames(1) {}
};

// Waits until a clock of the game has advanced by this many seconds, but at least until the next
// frame.
template <double FrameTime::*clock>
class WaitForClock {
 public:
  explicit WaitForClock(double seconds) : _seconds(seconds) {}
  void Begin(const FrameTime& time) {
    _frame = time.FrameCount;
    _end = time.*clock + _seconds;
  }
  bool ShouldWait(const FrameTime& time) const {
    return time.FrameCount == _frame || time.*clock < _end;
  }

 private:
  double _seconds;
  double _end = 0;
  int64_t _frame = 0;
};

using WaitSeconds = WaitForClock<&FrameTime::Time>;  // stands still at time scale 0
using WaitRealSeconds = WaitForClock<&FrameTime::UnscaledTime>;

// Waits until the frame's layout is done. The routine resumes right before the frame is drawn.
struct EndOfFrame {
  bool ShouldWait() const { return true; }
};

// Waits until a condition holds. It is tested at once, then once a frame.
template <class Condition>
class WaitUntil {
 public:
  explicit WaitUntil(Condition condition) : _condition(std::move(condition)) {}
  bool ShouldWait() { return !_condition(); }

 private:
  Condition _condition;
};

template <class Condition>
class WaitWhile {
 public:
  explicit WaitWhile(Condition condition) : _condition(std::move(condition)) {}
  bool ShouldWait() { return static_cast<bool>(_condition()); }

 private:
  Condition _condition;
};

// Lets the scheduler ask whether a suspended routine may resume.
class RoutineWait {
 public:
  virtual bool IsOver(const FrameTime& time) = 0;

 protected:
  ~RoutineWait() = default;
};

template <class T>
inline constexpr bool MayBeAwaited =
    std::is_lvalue_reference_v<T> || std::is_trivially_destructible_v<T>;

// The coroutine promise of a routine, which defines how it waits and ends. If the routine is a
// member function, it never resumes once its object is gone. A routine that awaits it then gets a
// MissingReference.
class RoutinePromise {
 public:
  std::suspend_always initial_suspend() noexcept { return {}; }
  auto final_suspend() noexcept { return End{*this}; }
  void return_void() {}
  void unhandled_exception();

  template <class T>
  auto await_transform(T&& awaited) {
    using Type = std::remove_cvref_t<T>;
    static_assert(MayBeAwaited<T>,
                  "Give it a name first: `Routine fade = FadeOut(); co_await fade;`");
    if constexpr (std::is_same_v<Type, Routine>) {
      return Nested(*this, awaited);
    } else if constexpr (std::is_same_v<Type, RoutineHandle>) {
      return Join(*this, awaited._run);
    } else if constexpr (requires { awaited->ShouldWait(); }) {
      return Wait<Type>(*this, awaited);  // a shared operation, kept alive by the wait
    } else {
      return Wait<T>(*this, std::forward<T>(awaited));
    }
  }

 protected:
  explicit RoutinePromise(std::coroutine_handle<> frame) : _frame(frame) {}
  void BelongTo(const Base::Living& object) {
    _object = object.Liveness();
    _hasObject = true;
  }

 private:
  friend class RoutineScheduler;
  friend class Routine;

  struct End {
    bool await_ready() noexcept { return false; }
    void await_suspend(std::coroutine_handle<>) noexcept;
    void await_resume() noexcept {}
    RoutinePromise& Promise;
  };

  // If there is nothing to wait for, a routine goes on at once, unless it has been stopped.
  class Awaiter {
   public:
    explicit Awaiter(RoutinePromise& promise) : _promise(promise) {}
    void await_resume();

   protected:
    bool MayGoOn() const;
    const FrameTime& Time() const;
    void Suspend(RoutineWait& wait, bool untilEndOfFrame = false);

    RoutinePromise& _promise;
  };

  template <class T>
  class Wait final : public Awaiter, public RoutineWait {
   public:
    template <class Given>
    Wait(RoutinePromise& promise, Given&& wait)
        : Awaiter(promise), _wait(std::forward<Given>(wait)) {}

    bool await_ready() {
      if constexpr (requires { _wait.Begin(Time()); }) _wait.Begin(Time());
      // ShouldWait may stop the routine, so MayGoOn is checked again afterwards.
      return MayGoOn() && !ShouldWait(Time()) && MayGoOn();
    }
    void await_suspend(std::coroutine_handle<>) {
      Suspend(*this, std::is_same_v<std::remove_cvref_t<T>, EndOfFrame>);
    }
    bool IsOver(const FrameTime& time) override { return !ShouldWait(time); }

   private:
    bool ShouldWait(const FrameTime& time) {
      if constexpr (requires { _wait.ShouldWait(time); }) {
        return _wait.ShouldWait(time);
      } else if constexpr (requires { _wait->ShouldWait(); }) {
        return _wait && _wait->ShouldWait();
      } else {
        return _wait.ShouldWait();
      }
    }

    T _wait;
  };

  class Nested final : public Awaiter {
   public:
    Nested(RoutinePromise& promise, Routine& routine);
    bool await_ready() const { return !_routine._promise && MayGoOn(); }
    void await_suspend(std::coroutine_handle<>);

   private:
    Routine& _routine;
  };

  class Join final : public Awaiter, public RoutineWait {
   public:
    Join(RoutinePromise& promise, std::shared_ptr<RoutineRun> awaited)
        : Awaiter(promise), _awaited(std::move(awaited)) {}
    bool await_ready() const;
    void await_suspend(std::coroutine_handle<>);
    bool IsOver(const FrameTime&) override;

   private:
    std::shared_ptr<RoutineRun> _awaited;
  };

  std::coroutine_handle<> _frame;
  RoutineRun* _run = nullptr;
  RoutinePromise* _parent = nullptr;
  Base::LivenessToken _object;
  bool _hasObject = false;
};

// Steps the routines of one run of the game, always in the order in which they were started.
class RoutineScheduler {
 public:
  explicit RoutineScheduler(const FrameTime& time) : _time(time) {}
  RoutineScheduler(const RoutineScheduler&) = delete;
  RoutineScheduler& operator=(const RoutineScheduler&) = delete;
  ~RoutineScheduler() { Close(); }

  // Runs the routine up to its first wait. Without an owner it lives as long as the scheduler.
  RoutineHandle Start(Routine routine, RoutineOwner* owner = nullptr);

  // Ends all routines, and starts no more from now on.
  void Close();

  // Resume the routines that are due, at two different points in a frame.
  void Step() { GoThrough(false); }
  void StepEndOfFrame();

  // Returns how many waiting routines have lost their object.
  size_t CountLost() const;

 private:
  friend class RoutineHandle;
  friend class RoutineOwner;
  friend class RoutinePromise;

  bool IsDue(RoutineRun& run, bool endOfFrame) const;
  bool IsOver(RoutineRun& run) const;
  void GoThrough(bool endOfFrame);
  void Resume(RoutineRun& run);
  void GoOnWithWaiters();
  static void Stop(RoutineRun& run);
  static void End(RoutineRun& run);
  static void Unlink(RoutineRun& run);
  static bool IsLost(const RoutinePromise& routine);
  static void LeaveLost(RoutineRun& run);

  const FrameTime& _time;
  std::vector<std::shared_ptr<RoutineRun>> _runs;
  std::vector<std::weak_ptr<RoutineRun>> _released;  // waited for a routine that has just ended
  int _untilEndOfFrame = 0;
  int64_t _pass = 0;
  bool _stepping = false;
  bool _someEnded = false;
  bool _closed = false;
};

// A routine outlives the call that creates it, so its parameters must not refer to anything of the
// caller.
template <class T>
consteval bool MayBeRoutineParameter() {
  return !std::is_reference_v<T> && !std::is_same_v<std::remove_cv_t<T>, std::string_view>;
}

// The first parameter may also be the object whose member function the routine is. Lambdas with
// captures are refused, and so are constant references that could be bound to a temporary.
template <class First, class... Rest>
consteval bool MayBeRoutineObject() {
  using Type = std::remove_cvref_t<First>;
  if constexpr (!std::is_lvalue_reference_v<First> || !std::is_class_v<Type>) {
    return false;
  } else if constexpr (!requires { sizeof(Type); }) {
    return true;
  } else {
    const bool isConstant = std::is_const_v<std::remove_reference_t<First>>;
    return std::is_empty_v<Type> || (!std::is_invocable_v<First, Rest...> &&
                                     !(isConstant && std::is_copy_constructible_v<Type>));
  }
}

template <class... Parameters>
inline constexpr bool AreRoutineParameters = true;
template <class First, class... Rest>
inline constexpr bool AreRoutineParameters<First, Rest...> =
    (MayBeRoutineParameter<First>() || MayBeRoutineObject<First, Rest...>()) &&
    (MayBeRoutineParameter<Rest>() && ...);

template <class... Parameters>
class CheckedRoutinePromise final : public RoutinePromise {
 public:
  CheckedRoutinePromise()
      : RoutinePromise(std::coroutine_handle<CheckedRoutinePromise>::from_promise(*this)) {}
  // Receives the arguments of the routine. For a member function, the first one is its object. g++
  // may deduce wrong types for the arguments, so the types are checked in `Parameters` instead.
  template <class First, class... Rest>
  explicit CheckedRoutinePromise(First&& first, Rest&&...) : CheckedRoutinePromise() {
    if constexpr (requires { this->BelongTo(first); }) this->BelongTo(first);
  }

  // Checks the types of the parameters. In the class body, this would be too early: if the routine
  // is a lambda, its captures aren't known there yet.
  Routine get_return_object() {
    static_assert(AreRoutineParameters<Parameters...>,
                  "A routine outlives the call that makes it: pass its parameters by value, and "
                  "use no lambda with captures");
    return Routine(*this);
  }
};

}  // namespace Platform

template <class... Parameters>
struct std::coroutine_traits<Platform::Routine, Parameters...> {
  using promise_type = Platform::CheckedRoutinePromise<Parameters...>;
};
