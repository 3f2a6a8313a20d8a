#pragma once

#include <mutex>
#include <utility>

namespace Ostrel::Core::Threading {

// A value that can only be accessed under its lock. Functions must not keep a reference to it.
template <class T>
class LockedObject {
 public:
  LockedObject() = default;
  explicit LockedObject(T object) : _object(std::move(object)) {}

  // Calls the function with the value and returns its result.
  template <class Function>
  auto Invoke(Function&& function) {
    const std::lock_guard lock(_lock);
    return std::forward<Function>(function)(_object);
  }
  template <class Function>
  auto Get(Function&& function) const {
    const std::lock_guard lock(_lock);
    return std::forward<Function>(function)(std::as_const(_object));
  }

 private:
  mutable std::mutex _lock;
  T _object;
};

}  // namespace Ostrel::Core::Threading
