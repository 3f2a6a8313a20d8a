#pragma once

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace Platform {

// Some threads that help with work that comes in independent pieces, and sleep in between.
class Crew {
 public:
  explicit Crew(int helpers);
  ~Crew();
  Crew(const Crew&) = delete;
  Crew& operator=(const Crew&) = delete;

  // Does each piece once, several at a time and in no order, and returns when all are done.
  void Do(int pieces, const std::function<void(int)>& piece);

 private:
  struct Work;

  void Help();

  std::mutex _mutex;
  std::condition_variable _hasWork;
  std::condition_variable _isDone;
  Work* _work = nullptr;
  uint64_t _turn = 0;  // counts the works
  int _busy = 0;       // helpers
  bool _isOver = false;
  std::vector<std::thread> _helpers;
};

}  // namespace Platform
