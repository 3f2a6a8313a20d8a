#pragma once

#include <stdexcept>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

#include "base/callback.h"
#include "base/listeners.h"
#include "base/liveness.h"
#include "framework/core/events/event_args.h"
#include "framework/core/kernel/code_statics.h"

namespace Ostrel::Core {

// A target and what to do with it when an event is raised:
//
//   _team.ChangedEvent.SubscribeOnceAsWeak({this, &TeamPanel::OnTeamChanged});
//
// The target derives from Base::Living, as all scene components do. It is not kept alive.
template <class Args>
class WeakHandler {
 public:
  // The operation is a member function of the target or a function object.
  template <class Target, class Operation>
  WeakHandler(Target* target, Operation operation)
      : _target(target),
        _operation(target, std::move(operation)),
        _operationType(&typeid(Operation)),
        _isFunctionObject(!std::is_member_pointer_v<Operation>) {
    if constexpr (requires { target->IsActiveAndEnabled(); }) {
      _isTargetActive = [](const Base::Living* component) {
        return static_cast<const Target*>(component)->IsActiveAndEnabled();
      };
    }
  }

  bool HasTarget() const { return _target != nullptr; }
  bool IsStillValid() const { return _operation.IsAlive(); }
  // Only components can be switched off.
  bool IsTargetActive() const { return !_isTargetActive || _isTargetActive(_target); }
  void operator()(const Args& args) const { _operation(args); }

  // Whatever their operations. A target that is gone is the same as no other, even when a new
  // one has taken over its memory.
  bool HasSameTarget(const WeakHandler& other) const {
    return IsStillValid() && _target == other._target;
  }
  // Function objects are the same when they come from the same place in the code.
  bool HasSameOperation(const WeakHandler& other) const {
    return *_operationType == *other._operationType &&
           (_isFunctionObject || _operation == other._operation);
  }
  const std::type_info& OperationType() const { return *_operationType; }

 private:
  const Base::Living* _target;
  bool (*_isTargetActive)(const Base::Living*) = nullptr;
  Base::Callback<void(const Args&)> _operation;
  const std::type_info* _operationType;
  bool _isFunctionObject;
};

// Logs that nobody will ever call the operation.
void ReportLostOperation(const std::type_info& operation);

// The event of the game. Its subscribers are held weakly and forgotten once they are gone, so
// nobody has to unsubscribe before it dies. Each target subscribes at most once. For the main
// thread only.
template <class Args>
class BevitorWeakEvent : public Base::Living {
 public:
  using Handler = WeakHandler<Args>;

  BevitorWeakEvent() = default;
  BevitorWeakEvent(const BevitorWeakEvent&) = delete;
  BevitorWeakEvent& operator=(const BevitorWeakEvent&) = delete;

  // Does nothing when the handler's target has subscribed already; with another operation that is a
  // mistake, which debug checks report. On request a component is left out while it is not active
  // and enabled.
  void SubscribeOnceAsWeak(const Handler& targetDelegate,
                           bool onlyInvokeIfBehaviourIsEnabled = false) {
    if (!targetDelegate.HasTarget()) {
      throw std::logic_error("Static methods are not supported yet");
    }
    bool isSubscribed = false;
    _subscribers.ForEach([&](const EventSubscription& subscription) {
      if (!subscription.Handler.HasSameTarget(targetDelegate)) return;
      isSubscribed = true;
      if (CodeStatics::UseDebugCodeChecks &&
          !subscription.Handler.HasSameOperation(targetDelegate)) {
        ReportLostOperation(targetDelegate.OperationType());
      }
    });
    if (isSubscribed) return;
    // An event that is seldom raised would keep all who have gone since.
    _subscribers.Change([&](auto& subscribers) {
      std::erase_if(subscribers, IsGone);
      subscribers.push_back({targetDelegate, onlyInvokeIfBehaviourIsEnabled});
    });
  }

  // Whatever the operation, the subscription of the target goes.
  void Unsubscribe(const Handler& targetDelegate) {
    RemoveIf([&](const EventSubscription& subscription) {
      return subscription.Handler.HasSameTarget(targetDelegate);
    });
  }

  void Clear() { _subscribers = {}; }

  // Calls everybody who has subscribed by now, in that order. What handlers change counts from the
  // next time on. An exception ends the delivery.
  void Invoke(const Args& eventArgs) {
    const Base::LivenessToken life = Liveness();
    bool someAreGone = false;
    _subscribers.ForEach([&](const EventSubscription& subscription) {
      someAreGone |= !subscription.TryInvoke(eventArgs);
    });
    if (someAreGone && life.IsAlive()) RemoveIf(IsGone);
  }

  // Those count too who have gone since the event was last raised or subscribed to.
  bool HasSubscribers() const { return !_subscribers.IsEmpty(); }

 private:
  struct EventSubscription {
    // False when the target is gone.
    bool TryInvoke(const Args& args) const {
      if (!Handler.IsStillValid()) return false;
      if (!OnlyInvokeIfBehaviourIsEnabled || Handler.IsTargetActive()) Handler(args);
      return true;
    }

    WeakHandler<Args> Handler;
    bool OnlyInvokeIfBehaviourIsEnabled;
  };

  static bool IsGone(const EventSubscription& subscription) {
    return !subscription.Handler.IsStillValid();
  }

  template <class Test>
  void RemoveIf(const Test& test) {
    _subscribers.Change([&](auto& subscribers) { std::erase_if(subscribers, test); });
  }

  Base::Listeners<EventSubscription> _subscribers;
};

}  // namespace Ostrel::Core
