/*
 * Shares out the pieces of one piece of work between the calling thread and sleeping helpers. Do
 * publishes a Work from its own stack, and all take indices from its counter. The mutex guards the
 * pointer, turn and busy count, and calls of Do must not overlap, as there is room for only one
 * work.
 */
#include "platform/picture/worker_threads.h"

#include <atomic>

namespace Platform {

struct WorkerThreads::Work {
  const std::function<void(int)>& Piece;
  int Pieces;
  std::atomic<int> Next = 0;

  void Run() {
    // The atomic increment gives each index to one thread only.
    for (int i = Next++; i < Pieces; i = Next++)
      Piece(i);
  }
};

WorkerThreads::WorkerThreads(int helpers) {
  for (int i = 0; i < helpers; ++i)
    _helpers.emplace_back([this] { Help(); });
}

WorkerThreads::~WorkerThreads() {
  {
    const std::lock_guard lock(_mutex);
    _isOver = true;
  }
  _hasWork.notify_all();
  for (std::thread& helper : _helpers)
    helper.join();
}

void WorkerThreads::Do(int pieces, const std::function<void(int)>& piece) {
  Work work{piece, pieces};
  {
    const std::lock_guard lock(_mutex);
    _work = &work;
    ++_turn;
  }
  _hasWork.notify_all();
  work.Run();
  // `work` is destroyed when this function returns, so helpers that wake up late must not find it.
  std::unique_lock lock(_mutex);
  _work = nullptr;
  _isDone.wait(lock, [this] { return _busy == 0; });
}

void WorkerThreads::Help() {
  uint64_t last = 0;
  std::unique_lock lock(_mutex);
  while (true) {
    // The turn keeps a helper from joining the same work twice.
    _hasWork.wait(lock, [&] { return _isOver || (_work && _turn != last); });
    if (_isOver) return;
    last = _turn;
    Work& work = *_work;
    ++_busy;
    lock.unlock();
    work.Run();
    lock.lock();
    if (--_busy == 0) _isDone.notify_one();
  }
}

}  // namespace Platform
