#pragma once

#include <string>
#include <vector>

#include "base/event.h"
#include "platform/device/log.h"
#include "platform/fields/fields.h"

namespace Platform {

// An operation that a scene binds to an event. It is called with the event's value, a fixed value
// or no value.
struct EventBinding {
  enum class Passing : uint8_t { Value, Fixed, None };
  friend constexpr auto EnumNames(Passing) {
    using enum Passing;
    return std::to_array<Base::EnumEntry>({{Value, "Value"}, {Fixed, "Fixed"}, {None, "None"}});
  }

  Handle<Component> Target;
  std::string Operation;
  Passing Passes = Passing::Value;
  std::string FixedValue;
  Handle<EngineObject> FixedObject;  // replaces FixedValue if the operation takes an object

  void Describe(Fields& fields);
  void Call(const Argument& value) const;
  // Such as "HeroCard.ToggleLock of Canvas/Shop/Card".
  std::string Name() const;
};

class SceneEventBase {
 public:
  // Operations that the scene binds to this event. They are copied with the component, and called
  // before the listeners.
  std::vector<EventBinding> Bindings;

  // Whether an event that passes this type of value can call an operation with this parameter. Null
  // stands for no value or no parameter.
  static bool CanPass(const FieldType* passed, const FieldType* parameter);

 protected:
  void CallBindings(const Argument& value) const;
  // Calls a listener. If it throws, logs the exception and names this event.
  template <class Listener>
  void CallListener(Listener&& listener) const {
    try {
      listener();
    } catch (...) {
      LogFailure("a listener");
    }
  }

 private:
  void LogFailure(const std::string& called) const;
};

// An event that buttons and other components raise. It calls the operations that a scene binds to
// it, then the listeners that were added at run time. If one of them throws, the exception is
// logged and the others are still called.
template <class... Values>
class SceneEvent : public SceneEventBase {
  static_assert(sizeof...(Values) <= 1, "Bindings can pass one value only");

 public:
  using Listener = Base::Callback<void(Values...)>;
  static constexpr const FieldType* kPassed = [] {
    const FieldType* passed = nullptr;
    ((passed = &kFieldType<KeptArgument<Values>>), ...);
    return passed;
  }();

  void Add(Listener listener) { _listeners.Add(std::move(listener)); }
  void Remove(const Listener& listener) {
    while (_listeners.Remove(listener))
      continue;
  }
  void RemoveAll() { _listeners.Clear(); }

  void operator()(Values... values) {
    if constexpr (sizeof...(Values) == 0) {
      if (!Bindings.empty()) CallBindings({});
    } else {
      if (!Bindings.empty()) PassOn(values...);
    }
    _listeners.ForEach(
        [&](const Listener& listener) { CallListener([&] { listener(values...); }); });
  }

 private:
  template <class Value>
  void PassOn(const Value& value) const {
    const KeptArgument<Value> kept(value);
    CallBindings(Argument(kFieldType<KeptArgument<Value>>, &kept));
  }

  Base::Event<Values...> _listeners;
};

}  // namespace Platform
