#include "platform/frame/routine.h"

#include <algorithm>

#include "platform/device/log.h"
#include "platform/scene/handle.h"

namespace Platform {

// A started routine and the routines nested in it. Only the innermost one ever runs.
class RoutineRun : public std::enable_shared_from_this<RoutineRun> {
 public:
  bool IsRunning() const { return _scheduler != nullptr; }

  RoutineScheduler* _scheduler = nullptr;
  Routine _routine;
  RoutinePromise* _innermost = nullptr;
  RoutineWait* _wait = nullptr;
  int64_t _waitsSinceFrame = 0;
  int64_t _waitsSincePass = 0;
  bool _untilEndOfFrame = false;
  bool _isInStep = false;
  bool _stopped = false;
  std::exception_ptr _error;  // rethrown in the awaiting routine, or logged if there is none
  std::vector<std::weak_ptr<RoutineRun>> _waiters;

  RoutineOwner* _owner = nullptr;
  RoutineRun* _older = nullptr;
  RoutineRun* _newer = nullptr;
};

Routine& Routine::operator=(Routine&& other) noexcept {
  std::swap(_promise, other._promise);
  return *this;
}

Routine::~Routine() {
  if (_promise) _promise->_frame.destroy();
}

bool RoutineHandle::IsRunning() const {
  return _run && _run->IsRunning();
}

void RoutineHandle::Stop() const {
  if (IsRunning()) RoutineScheduler::Stop(*_run);
}

void RoutineOwner::StopRoutines() {
  while (_newest) {
    const auto run = _newest->shared_from_this();
    RoutineScheduler::Unlink(*run);
    RoutineScheduler::Stop(*run);
  }
}

void RoutinePromise::unhandled_exception() {
  _run->_error = std::current_exception();
}

void RoutinePromise::End::await_suspend(std::coroutine_handle<>) noexcept {
  Promise._run->_innermost = Promise._parent;
}

bool RoutinePromise::Awaiter::MayGoOn() const {
  return !_promise._run->_stopped;
}

const FrameTime& RoutinePromise::Awaiter::Time() const {
  return _promise._run->_scheduler->_time;
}

void RoutinePromise::Awaiter::Suspend(RoutineWait& wait, bool untilEndOfFrame) {
  RoutineRun& run = *_promise._run;
  run._wait = &wait;
  run._waitsSinceFrame = run._scheduler->_time.FrameCount;
  run._waitsSincePass = run._scheduler->_pass;
  run._untilEndOfFrame = untilEndOfFrame;
  if (untilEndOfFrame) ++run._scheduler->_untilEndOfFrame;
}

void RoutinePromise::Awaiter::await_resume() {
  std::exception_ptr& error = _promise._run->_error;
  if (error) std::rethrow_exception(std::exchange(error, nullptr));
}

RoutinePromise::Nested::Nested(RoutinePromise& promise, Routine& routine)
    : Awaiter(promise), _routine(routine) {}

void RoutinePromise::Nested::await_suspend(std::coroutine_handle<>) {
  RoutinePromise* const nested = _routine._promise;
  if (!nested || nested->_frame.done()) return;
  nested->_run = _promise._run;
  nested->_parent = &_promise;
  nested->_run->_innermost = nested;
}

bool RoutinePromise::Join::await_ready() const {
  return MayGoOn() && !(_awaited && _awaited->IsRunning());
}

void RoutinePromise::Join::await_suspend(std::coroutine_handle<>) {
  Suspend(*this);
  if (_awaited) _awaited->_waiters.push_back(_promise._run->weak_from_this());
}

bool RoutinePromise::Join::IsOver(const FrameTime&) {
  return !_awaited->IsRunning();
}

void RoutineScheduler::Close() {
  _closed = true;
  for (size_t i = 0; i < _runs.size(); ++i)
    Stop(*_runs[i]);
}

RoutineHandle RoutineScheduler::Start(Routine routine, RoutineOwner* owner) {
  if (_closed || !routine._promise) return {};
  auto run = std::make_shared<RoutineRun>();
  run->_scheduler = this;
  run->_innermost = routine._promise;
  run->_innermost->_run = run.get();
  run->_routine = std::move(routine);
  if (owner) {
    run->_owner = owner;
    run->_older = std::exchange(owner->_newest, run.get());
    if (run->_older) run->_older->_newer = run.get();
  }
  _runs.push_back(run);
  Resume(*run);
  return RoutineHandle(std::move(run));
}

void RoutineScheduler::StepEndOfFrame() {
  if (_untilEndOfFrame > 0) GoThrough(true);
}

// Whether the routine may resume now. A condition is tested when its wait begins, and then once in
// each later frame. An EndOfFrame that is awaited at the end of a frame lasts until the end of the
// next frame.
bool RoutineScheduler::IsDue(RoutineRun& run, bool endOfFrame) const {
  if (!run._wait || run._untilEndOfFrame != endOfFrame) return false;
  if (endOfFrame) return run._waitsSincePass != _pass;
  return run._waitsSinceFrame != _time.FrameCount && IsOver(run);
}

// If a condition throws, its routine gets the exception from co_await. A condition may also stop
// its routine, which must not be destroyed before the condition has returned.
bool RoutineScheduler::IsOver(RoutineRun& run) const {
  if (IsLost(*run._innermost)) return true;
  bool isOver = true;
  run._isInStep = true;
  try {
    isOver = run._wait->IsOver(_time);
  } catch (...) {
    run._error = std::current_exception();
  }
  run._isInStep = false;
  if (run._stopped) End(run);
  return isOver && run.IsRunning();
}

void RoutineScheduler::GoThrough(bool endOfFrame) {
  _stepping = true;
  ++_pass;
  const size_t count = _runs.size();  // new routines run when they start, not in this loop
  for (size_t i = 0; i < count; ++i) {
    RoutineRun& run = *_runs[i];
    if (IsDue(run, endOfFrame)) Resume(run);
    if (!_released.empty()) GoOnWithWaiters();
  }
  _stepping = false;
  if (std::exchange(_someEnded, false)) {
    std::erase_if(_runs, [](const auto& run) { return !run->IsRunning(); });
  }
}

void RoutineScheduler::GoOnWithWaiters() {
  for (size_t i = 0; i < _released.size(); ++i) {
    const auto waiter = _released[i].lock();
    if (waiter && waiter->_wait) Resume(*waiter);
  }
  _released.clear();
}

// Nested routines begin and end without a wait, so the loop goes on with the new innermost routine.
void RoutineScheduler::Resume(RoutineRun& run) {
  run._wait = nullptr;
  if (std::exchange(run._untilEndOfFrame, false)) --_untilEndOfFrame;
  run._isInStep = true;
  do {
    if (IsLost(*run._innermost)) {
      LeaveLost(run);
    } else {
      run._innermost->_frame.resume();
    }
  } while (run._innermost && !run._wait && !run._stopped);
  run._isInStep = false;
  if (!run._innermost || run._stopped) End(run);
}

bool RoutineScheduler::IsLost(const RoutinePromise& routine) {
  return routine._hasObject && !routine._object.IsAlive();
}

void RoutineScheduler::LeaveLost(RoutineRun& run) {
  run._error = std::make_exception_ptr(MissingReference("object of a running routine"));
  run._innermost = run._innermost->_parent;
}

size_t RoutineScheduler::CountLost() const {
  return static_cast<size_t>(std::ranges::count_if(_runs, [](const auto& run) {
    return run->IsRunning() && run->_innermost && IsLost(*run->_innermost);
  }));
}

void RoutineScheduler::Stop(RoutineRun& run) {
  run._stopped = true;
  if (run.IsRunning() && !run._isInStep) End(run);
}

void RoutineScheduler::End(RoutineRun& run) {
  RoutineScheduler& scheduler = *std::exchange(run._scheduler, nullptr);
  scheduler._someEnded = true;
  if (run._untilEndOfFrame) --scheduler._untilEndOfFrame;
  run._wait = nullptr;
  Unlink(run);
  // While the scheduler steps its routines, those that wait for this one resume right after it. At
  // other times, they notice its end in the next step.
  if (scheduler._stepping) {
    std::ranges::move(run._waiters, std::back_inserter(scheduler._released));
  }
  { const Routine ended = std::move(run._routine); }
  if (run._error) Log::Exception(std::exchange(run._error, nullptr));
}

void RoutineScheduler::Unlink(RoutineRun& run) {
  if (!run._owner) return;
  if (run._older) run._older->_newer = run._newer;
  (run._newer ? run._newer->_older : run._owner->_newest) = run._older;
  run._owner = nullptr;
  run._older = run._newer = nullptr;
}

}  // namespace Platform
