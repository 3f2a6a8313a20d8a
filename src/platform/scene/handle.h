#pragma once

#include <concepts>
#include <cstddef>
#include <type_traits>

#include "base/missing_reference.h"
#include "base/type_name.h"
#include "platform/scene/engine_object.h"

namespace Platform {

using Base::MissingReference;
using Base::TypeName;

class HandleBase {
 public:
  HandleBase() = default;
  explicit HandleBase(EngineObject* target) { Point(target); }

  EngineObject* Target() const { return _life.IsAlive() ? _target : nullptr; }
  void Point(EngineObject* target) {
    _target = target;
    _life = target ? target->Liveness() : Base::LivenessToken();
  }

  explicit operator bool() const { return _life.IsAlive(); }
  const Base::LivenessToken& Life() const { return _life; }
  // Whether the handle had a target that no longer exists.
  bool IsLost() const { return _target && !_life.IsAlive(); }

  friend bool operator==(const HandleBase& a, const HandleBase& b) {
    return a.Target() == b.Target();
  }
  friend bool operator==(const HandleBase& a, std::nullptr_t) { return !a; }

 protected:
  // The message of the exception says which component has this handle.
  [[noreturn]] void ThrowMissing(std::string_view type) const;

 private:
  EngineObject* _target = nullptr;
  Base::LivenessToken _life;
};

// Refers to an engine object, or to an interface of one, without owning it. Once the target is
// gone, the handle is null, and dereferencing it throws MissingReference. To declare a handle, a
// forward declaration of T is enough.
template <class T>
class Handle : public HandleBase {
 public:
  Handle() = default;
  Handle(std::nullptr_t) {}
  Handle(T* target) {
    if (target) Point(Root(target));
  }
  template <class Other>
  requires(!std::same_as<Other, T> && std::convertible_to<Other*, T*>)
      Handle(const Handle<Other>& other)
      : HandleBase(other) {}

  // Returns null if the target is missing.
  T* Get() const { return Cast(Target()); }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (T* const target = Get()) return *target;
    ThrowMissing(TypeName<T>());
  }

  friend bool operator==(const Handle& a, const T* b) { return a.Get() == b; }
  friend bool operator==(const Handle& a, std::nullptr_t) { return !a; }

 private:
  static EngineObject* Root(T* target) {
    if constexpr (std::is_convertible_v<T*, EngineObject*>) {
      return target;
    } else {
      return dynamic_cast<EngineObject*>(target);
    }
  }
  static T* Cast(EngineObject* target) {
    if constexpr (std::is_convertible_v<T*, EngineObject*>) {
      return static_cast<T*>(target);
    } else {
      return dynamic_cast<T*>(target);
    }
  }
};

}  // namespace Platform
