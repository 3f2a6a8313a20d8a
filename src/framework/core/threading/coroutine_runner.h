#pragma once

#include <cstdint>

#include "base/callback.h"
#include "framework/core/threading/timestamp_provider.h"
#include "platform/frame/routine.h"
#include "platform/scene/component.h"

namespace Ostrel::Vantic::Wrappers {

// Runs routines and delayed actions for the whole game. They end when their owner is destroyed or
// its object becomes inactive. Without an `owner` parameter, the owner is the runner. If the
// owner's object is inactive, nothing starts and the returned handle is empty. For the main thread
// only.
class ICoroutineRunner {
 public:
  using Action = Base::Callback<void()>;
  using ITimestampProvider = Core::Utils::ITimestampProvider;

  virtual ~ICoroutineRunner() = default;

  virtual Platform::RoutineHandle Run(Platform::Routine routine, Platform::Component* owner) = 0;
  virtual Platform::RoutineHandle Run(Platform::Routine routine) = 0;

  // Stops the routine and empties the handle. Returns false if the handle was empty already.
  virtual bool Stop(Platform::RoutineHandle& routine, Platform::Component* owner) = 0;
  virtual bool Stop(Platform::RoutineHandle& routine) = 0;

  // Calls the action after this much game time. If the time is 0 or less, the action is never
  // called.
  virtual Platform::RoutineHandle Schedule(Action action, float timeSeconds,
                                           Platform::Component* owner) = 0;
  virtual Platform::RoutineHandle Schedule(Action action, float timeSeconds) = 0;

  // Calls the action once the clock has reached the timestamp. Checks the clock once a second.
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
