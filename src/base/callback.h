#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

#include "base/liveness.h"

namespace Base {

namespace Detail {

template <typename Method>
struct ClassOf;
template <typename Member, typename Class>
struct ClassOf<Member Class::*> {
  using Type = Class;
};

template <typename Method, typename Target, typename Result, typename... Arguments>
concept MethodOf = std::is_member_function_pointer_v<Method> &&
    std::is_invocable_r_v<Result, Method, Target*, Arguments...>;

template <typename Function, typename Callback, typename Result, typename... Arguments>
concept FunctionFor = !std::is_same_v<Function, Callback> && !std::is_member_pointer_v<Function> &&
                      std::is_invocable_r_v<Result, Function&, Arguments...>;

}  // namespace Detail

template <typename Signature>
class Callback;

// A function to call, comparable by value: two callbacks of the same member function on the same
// target are equal, so a list can remove one by value. Once its target is gone, a callback does
// nothing and returns a default value.
//
//   Callback<void(int)> changed(this, &Bar::OnChanged);
//   Callback<void(int)> logged(this, [](int value) { ... });  // equal to its own copies only
template <typename Result, typename... Arguments>
class Callback<Result(Arguments...)> {
 public:
  Callback() = default;
  Callback(std::nullptr_t) {}

  Callback(const Callback&) = default;
  Callback& operator=(const Callback&) = default;
  // Leaves `other` empty.
  Callback(Callback&& other) noexcept { *this = std::move(other); }
  Callback& operator=(Callback&& other) noexcept {
    _call = std::exchange(other._call, nullptr);
    _target = std::move(other._target);
    _method = other._method;
    _bound = other._bound;
    _life = std::move(other._life);
    return *this;
  }

  // Calls a member function of a target that derives from Living.
  template <typename Target, Detail::MethodOf<Target, Result, Arguments...> Method>
  Callback(Target* target, Method method) : Callback(target, LifeOf(target), method) {}

  // Calls a member function of a target whose type is an interface that doesn't derive from Living.
  // `life` is the token of the object that implements the interface.
  template <typename Target, Detail::MethodOf<Target, Result, Arguments...> Method>
  Callback(Target* target, LivenessToken life, Method method)
      : _bound(true), _life(std::move(life)) {
    using Class = typename Detail::ClassOf<Method>::Type;
    static_assert(sizeof(method) <= sizeof(_method));
    // A base class of the target may have another address, so convert the pointer to the method's
    // class.
    auto* object = const_cast<std::remove_const_t<Class>*>(static_cast<const Class*>(target));
    _target = std::shared_ptr<void>(std::shared_ptr<void>(), object);
    std::memcpy(_method.data(), &method, sizeof(method));
    _call = [](void* to, const MethodBytes& bytes, Arguments... arguments) -> Result {
      Method called;
      std::memcpy(&called, bytes.data(), sizeof(called));
      return static_cast<Result>(
          std::invoke(called, static_cast<Class*>(to), std::forward<Arguments>(arguments)...));
    };
  }

  // Calls a function, but does nothing once `owner` is gone.
  template <typename Target, Detail::FunctionFor<Callback, Result, Arguments...> Function>
  Callback(const Target* owner, Function function) : Callback(std::move(function)) {
    _bound = true;
    _life = LifeOf(owner);
  }

  // Calls a free function or a function object that doesn't depend on any target.
  template <Detail::FunctionFor<Callback, Result, Arguments...> Function>
  Callback(Function function) {
    if constexpr (std::is_pointer_v<Function>) {
      if (!function) return;
      std::memcpy(_method.data(), &function, sizeof(function));
      _call = [](void*, const MethodBytes& bytes, Arguments... arguments) -> Result {
        Function called;
        std::memcpy(&called, bytes.data(), sizeof(called));
        return static_cast<Result>(called(std::forward<Arguments>(arguments)...));
      };
    } else {
      if constexpr (requires { function.operator bool(); }) {
        if (!function) return;
      }
      _target = std::make_shared<Function>(std::move(function));
      _call = [](void* to, const MethodBytes&, Arguments... arguments) -> Result {
        return static_cast<Result>(
            (*static_cast<Function*>(to))(std::forward<Arguments>(arguments)...));
      };
    }
  }

  Result operator()(Arguments... arguments) const {
    if (!IsAlive()) return Result();
    // The call may destroy the last copy of this callback, so keep the function alive until it
    // returns.
    const std::shared_ptr<void> target = _target;
    const MethodBytes method = _method;
    return _call(target.get(), method, std::forward<Arguments>(arguments)...);
  }

  // Returns false if the callback is empty or its target is gone.
  bool IsAlive() const { return _call && (!_bound || _life.IsAlive()); }
  explicit operator bool() const { return IsAlive(); }

  friend bool operator==(const Callback& a, const Callback& b) {
    return a._call == b._call && a._target == b._target && a._method == b._method;
  }
  friend bool operator==(const Callback& callback, std::nullptr_t) { return !callback._call; }

 private:
  using MethodBytes = std::array<std::uintptr_t, 2>;

  template <typename Target>
  static LivenessToken LifeOf(const Target* target) {
    return target ? target->Liveness() : LivenessToken();
  }

  Result (*_call)(void*, const MethodBytes&, Arguments...) = nullptr;
  std::shared_ptr<void> _target;  // owns a function object, but not the target of a member function
  MethodBytes _method = {};
  bool _bound = false;
  LivenessToken _life;
};

}  // namespace Base
