#pragma once

#include <concepts>
#include <cstddef>
#include <utility>

#include "base/liveness.h"
#include "base/missing_reference.h"
#include "base/type_name.h"

namespace Base {

// A handle that doesn't own its target, which must derive from Living. Once the target is gone, the
// handle is null and dereferencing it throws MissingReference. Engine objects use Handle instead.
template <typename T>
class Weak {
 public:
  Weak() = default;
  Weak(std::nullptr_t) {}
  template <std::derived_from<T> Target>
  Weak(Target* target) : Weak(target, target ? target->Liveness() : LivenessToken()) {}
  template <std::derived_from<T> Target>
  Weak(const Weak<Target>& other) : Weak(other.Get(), other.Life()) {}
  // For a target whose type is an interface that doesn't derive from Living. `life` is the token of
  // the object that implements it.
  Weak(T* target, LivenessToken life) : _target(target), _life(std::move(life)) {}

  // Null if the target is gone.
  T* Get() const { return _life.IsAlive() ? _target : nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (T* const target = Get()) return *target;
    throw MissingReference(TypeName<T>());
  }
  explicit operator bool() const { return Get() != nullptr; }
  const LivenessToken& Life() const { return _life; }

  // Handles of targets that are gone all equal null.
  friend bool operator==(const Weak& a, const Weak& b) { return a.Get() == b.Get(); }
  friend bool operator==(const Weak& a, const T* b) { return a.Get() == b; }
  friend bool operator==(const Weak& a, std::nullptr_t) { return a.Get() == nullptr; }

 private:
  T* _target = nullptr;
  LivenessToken _life;
};

}  // namespace Base
