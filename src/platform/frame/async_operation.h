#pragma once

namespace Platform {

// Work that ends in a later frame, such as loading a scene. The code that does the work derives a
// class from this one, and calls Complete on the main thread. Routines await the pointer that they
// hold:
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

 protected:
  void Complete() { _isDone = true; }

 private:
  bool _isDone = false;
};

}  // namespace Platform
