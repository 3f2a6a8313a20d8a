#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <utility>

#include "base/type_name.h"
#include "battle/engine/core/class_description.h"
#include "battle/engine/core/pool.h"

namespace Brannick::Core::Battle {

// Base of the reference-counted objects: items, records, statuses, skills and triggers. New creates
// them, and Ref keeps them alive. The counter may only be used on the battle's thread. Destructors
// must not follow plain pointers, because the objects behind them may be gone.
class Shared {
 public:
  Shared() = default;
  Shared(const Shared&) = delete;
  Shared& operator=(const Shared&) = delete;

  static void* operator new(std::size_t size) { return Pool::Allocate(size); }
  static void operator delete(void* memory, std::size_t size) { Pool::Free(memory, size); }

 protected:
  virtual ~Shared() = default;

 private:
  template <typename>
  friend class Ref;

  void Hold() const { ++_holders; }
  void Release() const {
    if (--_holders == 0) delete this;
  }

  mutable std::uint32_t _holders = 0;
};

// Keeps a shared object alive, or is null. Any plain pointer to a shared object can be turned into
// a Ref.
template <typename T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) : _object(object) {
    if (_object) static_cast<const Shared*>(_object)->Hold();
  }
  Ref(const Ref& other) : Ref(other._object) {}
  Ref(Ref&& other) noexcept : _object(std::exchange(other._object, nullptr)) {}
  template <typename Derived>
  requires std::convertible_to<Derived*, T*> Ref(const Ref<Derived>& other) : Ref(other.get()) {}
  ~Ref() {
    if (_object) static_cast<const Shared*>(_object)->Release();
  }

  Ref& operator=(Ref other) noexcept {
    std::swap(_object, other._object);
    return *this;
  }

  T* get() const { return _object; }
  T* operator->() const { return _object; }
  T& operator*() const { return *_object; }
  explicit operator bool() const { return _object; }
  // Whether there are other Refs to the object.
  bool IsShared() const { return static_cast<const Shared*>(_object)->_holders > 1; }

  friend bool operator==(const Ref& a, const Ref& b) { return a._object == b._object; }
  friend bool operator==(const Ref& a, const T* b) { return a._object == b; }

 private:
  T* _object = nullptr;
};

// Returns false if T has no class description except the one inherited from its parent. Objects of
// type T would then be treated as objects of the parent class.
template <typename T>
constexpr bool HasOwnDescription() {
  if constexpr (requires { requires std::same_as<decltype(T::kClass), const ClassDescription>; }) {
    return T::kClass.name == Base::ShortTypeName<T>();
  }
  return true;
}

template <typename T, typename... Arguments>
Ref<T> New(Arguments&&... arguments) {
  static_assert(HasOwnDescription<T>(), "it must derive from Described or Record");
  return Ref<T>(new T(std::forward<Arguments>(arguments)...));
}

}  // namespace Brannick::Core::Battle

template <typename T>
struct std::hash<Brannick::Core::Battle::Ref<T>> {
  std::size_t operator()(const Brannick::Core::Battle::Ref<T>& ref) const {
    return std::hash<const T*>()(ref.get());
  }
};
