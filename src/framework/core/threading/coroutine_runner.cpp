#include "framework/core/threading/coroutine_runner.h"

#include <limits>

#include "framework/core/threading/waits.h"
#include "platform/fields/class_info.h"

namespace Ostrel::Vantic::Wrappers {
namespace {

using Platform::Component;
using Platform::Routine;
using Platform::RoutineHandle;

const Platform::Registered<DefaultCoroutineRunner> registered;

Routine CallDelayed(Base::Callback<void()> action, float timeSeconds) {
  if (!(timeSeconds > std::numeric_limits<float>::denorm_min())) co_return;
  co_await Platform::WaitSeconds(timeSeconds);
  action();
}

Routine CallAtTimestamp(Base::Callback<void()> action, Utils::WaitForTimestamp wait) {
  co_await wait;
  action();
}

}  // namespace

RoutineHandle DefaultCoroutineRunner::Run(Routine routine, Component* owner) {
  return owner ? owner->StartRoutine(std::move(routine)) : RoutineHandle();
}

RoutineHandle DefaultCoroutineRunner::Run(Routine routine) {
  return Run(std::move(routine), this);
}

bool DefaultCoroutineRunner::Stop(RoutineHandle& routine, Component* owner) {
  if (!owner || !routine) return false;
  std::exchange(routine, {}).Stop();
  return true;
}

bool DefaultCoroutineRunner::Stop(RoutineHandle& routine) {
  return Stop(routine, this);
}

RoutineHandle DefaultCoroutineRunner::Schedule(Action action, float timeSeconds, Component* owner) {
  return Run(CallDelayed(std::move(action), timeSeconds), owner);
}

RoutineHandle DefaultCoroutineRunner::Schedule(Action action, float timeSeconds) {
  return Schedule(std::move(action), timeSeconds, this);
}

RoutineHandle DefaultCoroutineRunner::ScheduleWithTimestamp(Action action, int64_t timestamp,
                                                            ITimestampProvider* timestampProvider,
                                                            Component* owner) {
  if (!timestampProvider) return {};
  return Run(CallAtTimestamp(std::move(action), {timestamp, timestampProvider, 1}), owner);
}

RoutineHandle DefaultCoroutineRunner::ScheduleWithTimestamp(Action action, int64_t timestamp,
                                                            ITimestampProvider* timestampProvider) {
  return ScheduleWithTimestamp(std::move(action), timestamp, timestampProvider, this);
}

}  // namespace Ostrel::Vantic::Wrappers
