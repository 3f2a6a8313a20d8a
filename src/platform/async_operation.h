#pragma once

#include <functional>
#include <vector>

namespace Platform {

// Work that ends in a later frame, such as loading a scene. Whoever does the work derives from it
// and completes it on the main thread. Routines await it through the pointer they hold:
//
//   auto loading = scenes.LoadAsync("Main");
//   co_await loading;
class AsyncOperation {
 public:
  AsyncOperation() = default;
  AsyncOperation(const AsyncOperation&) = delete;
  AsyncOperation& operator=(const AsyncOperation&) = delete;
  virtual ~AsyncOperation() = default;

  bool IsDone() const { return _isDone; }
  bool ShouldWait() const { return !_isDone; }
  // From 0 to 1.
  virtual float Progress() const { return _isDone ? 1 : 0; }

  // Calls the action when the operation is done, or at once if it is.
  void OnCompleted(std::function<void()> action);

 protected:
  void Complete();

 private:
  bool _isDone = false;
  std::vector<std::function<void()>> _actions;
};

}  // namespace Platform
