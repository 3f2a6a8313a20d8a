#pragma once

#include <cstdint>

#include "base/callback.h"
#include "framework/core/threading/timestamp_provider.h"
#include "platform/frame/routine.h"
#include "platform/scene/component.h"

namespace Ostrel::Vantic::Wrappers {

// Starts timed routines, and actions to be called later, for the whole game. With an owner they end
// with that component, without one they live as long as the runner. On an inactive object nothing
// starts, and the handle is empty. For the main thread only.
class ICoroutineRunner {
 public:
  using Action = Base::Callback<void()>;
  using ITimestampProvider = Core::Utils::ITimestampProvider;

  virtual ~ICoroutineRunner() = default;

  virtual Platform::RoutineHandle Run(Platform::Routine routine, Platform::Component* owner) = 0;
  virtual Platform::RoutineHandle Run(Platform::Routine routine) = 0;

  // Empties the handle. False when it was empty.
  virtual bool Stop(Platform::RoutineHandle& routine, Platform::Component* owner) = 0;
  virtual bool Stop(Platform::RoutineHandle& routine) = 0;

  // Calls the action after that much of the game's time; never when there is nothing to wait for.
  virtual Platform::RoutineHandle Schedule(Action action, float timeSeconds,
                                           Platform::Component* owner) = 0;
  virtual Platform::RoutineHandle Schedule(Action action, float timeSeconds) = 0;

  // Calls the action once the clock has reached the time, which is looked at once a second.
  virtual Platform::RoutineHandle ScheduleWithTimestamp(Action action, int64_t timestamp,
                                                        ITimestampProvider* timestampProvider,
                                                        Platform::Component* owner) = 0;
  virtual Platform::RoutineHandle ScheduleWithTimestamp(Action action, int64_t timestamp,
                                                        ITimestampProvider* timestampProvider) = 0;
};

class DefaultCoroutineRunner : public Platform::Component, public ICoroutineRunner {
 public:
  Platform::RoutineHandle Run(Platform::Routine routine, Platform::Component* owner) override;
  Platform::RoutineHandle Run(Platform::Routine routine) override;
  bool Stop(Platform::RoutineHandle& routine, Platform::Component* owner) override;
  bool Stop(Platform::RoutineHandle& routine) override;
  Platform::RoutineHandle Schedule(Action action, float timeSeconds,
                                   Platform::Component* owner) override;
  Platform::RoutineHandle Schedule(Action action, float timeSeconds) override;
  Platform::RoutineHandle ScheduleWithTimestamp(Action action, int64_t timestamp,
                                                ITimestampProvider* timestampProvider,
                                                Platform::Component* owner) override;
  Platform::RoutineHandle ScheduleWithTimestamp(Action action, int64_t timestamp,
                                                ITimestampProvider* timestampProvider) override;
};

}  // namespace Ostrel::Vantic::Wrappers
