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

// An object, the target, and the operation to call on it when an event is raised:
//
//   _team.ChangedEvent.SubscribeOnceAsWeak({this, &TeamPanel::OnTeamChanged});
//
// The target's class derives from Base::Living, as all scene components do. The handler doesn't
// keep the target alive.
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
  // Whether the target is active and enabled. Always true for targets that aren't components.
  bool IsTargetActive() const { return !_isTargetActive || _isTargetActive(_target); }
  void operator()(const Args& args) const { _operation(args); }

  // Compares only the targets, not the operations. A destroyed target equals no other, even if a
  // new object has taken over its memory.
  bool HasSameTarget(const WeakHandler& other) const {
    return IsStillValid() && _target == other._target;
  }
  // Function objects count as the same operation if they have the same type.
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

// Logs that the operation will never be called, because its target already listens to the event.
void ReportLostOperation(const std::type_info& operation);

// The event class of the game. Targets are held weakly and removed once they are destroyed, so they
// needn't unsubscribe. Each target can subscribe only once. For the main thread only.
template <class Args>
class BevitorWeakEvent : public Base::Living {
 public:
  using Handler = WeakHandler<Args>;

  BevitorWeakEvent() = default;
  BevitorWeakEvent(const BevitorWeakEvent&) = delete;
  BevitorWeakEvent& operator=(const BevitorWeakEvent&) = delete;

  // Does nothing if the handler's target has already subscribed. Subscribing it again with another
  // operation is a mistake, which is logged as an error except in shipped builds. With
  // `onlyInvokeIfBehaviourIsEnabled`, a component is skipped while it is not active and enabled.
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
    // Destroyed targets are removed here too, or else they would pile up in an event that is seldom
    // raised.
    _subscribers.Change([&](auto& subscribers) {
      std::erase_if(subscribers, IsGone);
      subscribers.push_back({targetDelegate, onlyInvokeIfBehaviourIsEnabled});
    });
  }

  // Removes the target's subscription. The handler's operation doesn't matter.
  void Unsubscribe(const Handler& targetDelegate) {
    RemoveIf([&](const EventSubscription& subscription) {
      return subscription.Handler.HasSameTarget(targetDelegate);
    });
  }

  void Clear() { _subscribers = {}; }

  // Calls all current subscribers in the order in which they subscribed. Subscriptions that they
  // add or remove only count from the next call on. If a subscriber throws, the remaining ones
  // aren't called.
  void Invoke(const Args& eventArgs) {
    const Base::LivenessToken life = Liveness();
    bool someAreGone = false;
    _subscribers.ForEach([&](const EventSubscription& subscription) {
      someAreGone |= !subscription.TryInvoke(eventArgs);
    });
    if (someAreGone && life.IsAlive()) RemoveIf(IsGone);
  }

  // Also counts targets that were destroyed after the event was last raised or subscribed to.
  bool HasSubscribers() const { return !_subscribers.IsEmpty(); }

 private:
  struct EventSubscription {
    // Returns false if the target was destroyed.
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
