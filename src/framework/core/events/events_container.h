#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <type_traits>
#include <vector>

#include "base/callback.h"
#include "base/weak.h"
#include "framework/core/events/weak_event.h"

namespace Ostrel::Core {

// Hides the argument type of an event from a listener that only wants to know that something has
// changed.
class IEventWrapper {
 public:
  using Update = Base::Callback<void()>;

  virtual ~IEventWrapper() = default;
  virtual void Subscribe(Update onUpdate) = 0;
  virtual void Unsubscribe() = 0;
};

// Subscribes one action to several events at once. AddEvents shares the subscriptions of another
// container. They last until all containers that share them are destroyed.
class EventsContainer {
 public:
  template <class Args>
  using ShouldUpdateDelegate = std::function<bool(const Args&)>;

  // With a filter, the action is only called for arguments that the filter accepts.
  template <class Args>
  void Subscribe(BevitorWeakEvent<Args>& eventBase,
                 std::type_identity_t<ShouldUpdateDelegate<Args>> shouldUpdate,
                 bool invokeOnlyWhenEnabled = false) {
    _events.push_back(std::make_shared<EventWrapper<Args>>(eventBase, std::move(shouldUpdate),
                                                           invokeOnlyWhenEnabled));
  }
  // `Flag` accepts only a bool. A plain bool parameter would also accept a lambda.
  template <class Args, std::same_as<bool> Flag = bool>
  void Subscribe(BevitorWeakEvent<Args>& eventBase, Flag invokeOnlyWhenEnabled = false) {
    Subscribe(eventBase, ShouldUpdateDelegate<Args>(), invokeOnlyWhenEnabled);
  }

  void SubscribeToEvents(const IEventWrapper::Update& updateAction) {
    for (const auto& event : _events)
      event->Subscribe(updateAction);
  }
  void UnsubscribeFromEvents() {
    for (const auto& event : _events)
      event->Unsubscribe();
  }

  void AddEvents(const EventsContainer& otherContainer) {
    const auto added = otherContainer._events;  // copied, because both containers may be the same
    _events.insert(_events.end(), added.begin(), added.end());
  }
  friend EventsContainer operator+(EventsContainer a, const EventsContainer& b) {
    a.AddEvents(b);
    return a;
  }

 private:
  template <class Args>
  class EventWrapper final : public IEventWrapper, public Base::Living {
   public:
    EventWrapper(BevitorWeakEvent<Args>& eventBase, ShouldUpdateDelegate<Args> shouldUpdate,
                 bool invokeOnlyWhenEnabled)
        : _eventBase(&eventBase),
          _shouldUpdate(std::move(shouldUpdate)),
          _invokeOnlyWhenEnabled(invokeOnlyWhenEnabled) {}

    void Subscribe(Update onUpdate) override {
      if (_isSubscribed || !_eventBase) return;
      _action = std::move(onUpdate);
      _isSubscribed = true;
      _eventBase->SubscribeOnceAsWeak({this, &EventWrapper::TryUpdate}, _invokeOnlyWhenEnabled);
    }
    void Unsubscribe() override {
      if (!_isSubscribed) return;
      if (_eventBase) _eventBase->Unsubscribe({this, &EventWrapper::TryUpdate});
      _isSubscribed = false;
    }

   private:
    void TryUpdate(const Args& args) {
      if (!_shouldUpdate || _shouldUpdate(args)) _action();
    }

    const Base::Weak<BevitorWeakEvent<Args>> _eventBase;
    const ShouldUpdateDelegate<Args> _shouldUpdate;
    const bool _invokeOnlyWhenEnabled;
    Update _action;
    bool _isSubscribed = false;
  };

  std::vector<std::shared_ptr<IEventWrapper>> _events;
};

}  // namespace Ostrel::Core
