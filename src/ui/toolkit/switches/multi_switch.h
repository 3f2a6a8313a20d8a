#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "app/contract/extended_behaviour.h"
#include "base/enum_names.h"
#include "platform/scene/handle.h"
#include "platform/ui/readable.h"

namespace Brannick::Ui {

enum class MultiSwitchAnimationMode : int32_t { Default, ForceInstant };

// Holds a state, and makes a part of the screen follow it: a layout says for each state, counted
// from 0, what is shown then. With state -1 nothing of it is.
class MultiSwitch : public ExtendedBehaviour, public Platform::IReadable {
 public:
  using Mode = MultiSwitchAnimationMode;

  virtual int State() const = 0;
  virtual void SetState(int value, Mode animationMode) = 0;
  void SetState(int value) { SetState(value, Mode::Default); }
  // Off is 0 and on 1; enumerators are their numbers.
  template <class Value>
  requires(std::is_same_v<Value, bool> ||
           std::is_enum_v<Value>) void SetState(Value value, Mode animationMode = Mode::Default) {
    if constexpr (Base::NamedEnum<Value>) {
      _namedState = static_cast<int>(value);
      _stateName = Base::EnumName(value);
    }
    SetState(static_cast<int>(value), animationMode);
  }

  // The state's name if it was set by an enumerator, else its number.
  std::string Reading() const override;
  void Describe(Platform::Fields& fields) override;

 private:
  int _namedState = -1;
  std::string_view _stateName;
};

// A switch that does something itself.
class BasicMultiSwitch : public MultiSwitch {
 public:
  using MultiSwitch::SetState;

  int State() const override { return _state; }
  void SetState(int value, Mode animationMode) override;
  void Describe(Platform::Fields& fields) override;

 protected:
  // Code may have set a state before it woke: that one stays.
  void CustomAwake() override;
  virtual void SetStateInternal(int oldValue, int newValue, Mode animationMode) = 0;

  // What a list has for a state that is new; null when there is nothing to do.
  template <class T>
  static const T* NewEntry(const std::vector<T>& list, int oldValue, int newValue) {
    const bool isListed = newValue >= 0 && static_cast<size_t>(newValue) < list.size();
    return isListed && newValue != oldValue ? &list[newValue] : nullptr;
  }

 private:
  int _defaultValueOnAwake = -1;
  int _state = -1;
};

// Switches the entry of the state on, after all others were switched off. References that are
// missing are passed over.
template <class T>
class MultiSwitchWithArray : public BasicMultiSwitch {
 protected:
  void SetStateInternal(int oldValue, int newValue, Mode animationMode) override {
    if (oldValue == newValue) return;
    const auto count = static_cast<int>(_objects.size());
    for (int i = 0; i < count; ++i) {
      if (i != newValue && Exists(_objects[i])) SetObject(_objects[i], false, animationMode);
    }
    if (newValue >= 0 && newValue < count && Exists(_objects[newValue])) {
      SetObject(_objects[newValue], true, animationMode);
    }
  }
  virtual void SetObject(const T& object, bool value, Mode animationMode) = 0;

  std::vector<T> _objects;

 private:
  static bool Exists(const T& object) {
    if constexpr (std::is_base_of_v<Platform::HandleBase, T>) {
      return static_cast<bool>(object);
    } else {
      return true;
    }
  }
};

// Passes every state on to others.
class MultiSwitchBroadcast : public MultiSwitch {
 public:
  using MultiSwitch::SetState;

  int State() const override { return _state; }
  void SetState(int value, Mode animationMode) override;
  void Describe(Platform::Fields& fields) override;

 private:
  std::vector<Platform::Handle<MultiSwitch>> _switches;
  int _state = -1;
};

// The same, and begins with the platform's: what a layout lists first is for iOS only, then comes
// what is for Android.
class MultiSwitchPlatformBroadcast : public MultiSwitchBroadcast {
 protected:
  void CustomAwake() override;
};

}  // namespace Brannick::Ui
