#include "app/contract/service_locator.h"

#include "framework/core/threading/coroutine_runner.h"

namespace Brannick {
namespace {

using Ostrel::Vantic::Wrappers::ICoroutineRunner;

class RefusingCoroutineRunner final : public ICoroutineRunner {
 public:
  using Handle = Platform::RoutineHandle;
  using Owner = Platform::Component;

  Handle Run(Platform::Routine, Owner*) override { return {}; }
  Handle Run(Platform::Routine) override { return {}; }
  bool Stop(Handle& routine, Owner*) override { return Stop(routine); }
  bool Stop(Handle& routine) override { return std::exchange(routine, {}) != Handle(); }
  Handle Schedule(Action, float, Owner*) override { return {}; }
  Handle Schedule(Action, float) override { return {}; }
  Handle ScheduleWithTimestamp(Action, int64_t, ITimestampProvider*, Owner*) override { return {}; }
  Handle ScheduleWithTimestamp(Action, int64_t, ITimestampProvider*) override { return {}; }
};

}  // namespace

ICoroutineRunner* ServiceLocator::CoroutineRunner() const {
  static RefusingCoroutineRunner refusing;
  return _coroutineRunner.IsLost() ? &refusing : _coroutineRunner.Get();
}

}  // namespace Brannick
