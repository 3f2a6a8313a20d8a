#pragma once

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace Platform {

// Threads that help with work that consists of independent pieces, and sleep in between.
class WorkerThreads {
 public:
  explicit WorkerThreads(int helpers);
  ~WorkerThreads();
  WorkerThreads(const WorkerThreads&) = delete;
  WorkerThreads& operator=(const WorkerThreads&) = delete;

  // Calls `piece` once for each index below `pieces`, on several threads and in no particular
  // order. Returns when all calls have ended.
  void Do(int pieces, const std::function<void(int)>& piece);

 private:
  struct Work;

  void Help();

  std::mutex _mutex;
  std::condition_variable _hasWork;
  std::condition_variable _isDone;
  Work* _work = nullptr;
  uint64_t _turn = 0;  // changes with each call of Do
  int _busy = 0;       // number of working helpers
  bool _isOver = false;
  std::vector<std::thread> _helpers;
};

}  // namespace Platform
