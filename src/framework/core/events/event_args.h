#pragma once

#include <utility>

namespace Ostrel::Core {

// The argument of an event that carries no data.
struct EventArgs {};

// An event argument with one value.
template <class T>
class GenericEventArgs : public EventArgs {
 public:
  explicit GenericEventArgs(T data) : _data(std::move(data)) {}
  const T& Data() const { return _data; }

 private:
  T _data;
};

}  // namespace Ostrel::Core
