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

// Holds a state and makes a part of the screen follow it. For each state, counted from 0, a layout
// sets what is shown. In state -1, none of it is shown.
class MultiSwitch : public ExtendedBehaviour, public Platform::IReadable {
 public:
  using Mode = MultiSwitchAnimationMode;

  virtual int State() const = 0;
  virtual void SetState(int value, Mode animationMode) = 0;
  void SetState(int value) { SetState(value, Mode::Default); }
  // State 0 means false and state 1 means true. Enumerators are converted to their numbers.
  template <class Value>
  requires(std::is_same_v<Value, bool> ||
           std::is_enum_v<Value>) void SetState(Value value, Mode animationMode = Mode::Default) {
    if constexpr (Base::NamedEnum<Value>) {
      _namedState = static_cast<int>(value);
      _stateName = Base::EnumName(value);
    }
    SetState(static_cast<int>(value), animationMode);
  }

  // The state's name if it was set by an enumerator, otherwise its number.
  std::string Reading() const override;
  void Describe(Platform::Fields& fields) override;

 private:
  int _namedState = -1;
  std::string_view _stateName;
};

// The base class of switches that apply a state themselves.
class BasicMultiSwitch : public MultiSwitch {
 public:
  using MultiSwitch::SetState;

  int State() const override { return _state; }
  void SetState(int value, Mode animationMode) override;
  void Describe(Platform::Fields& fields) override;

 protected:
  // Applies the default state, unless code has set a state before.
  void CustomAwake() override;
  virtual void SetStateInternal(int oldValue, int newValue, Mode animationMode) = 0;

  // Returns the list's entry for the new state. Null if the state hasn't changed or has no entry.
  template <class T>
  static const T* NewEntry(const std::vector<T>& list, int oldValue, int newValue) {
    const bool isListed = newValue >= 0 && static_cast<size_t>(newValue) < list.size();
    return isListed && newValue != oldValue ? &list[newValue] : nullptr;
  }

 private:
  int _defaultValueOnAwake = -1;
  int _state = -1;
};

// Switches all other entries off, and then the entry of the state on. Missing references are
// skipped.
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

// Passes every state on to other switches.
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

// Like `MultiSwitchBroadcast`, but its initial state depends on the platform: 0 for iOS, 1 for
// Android.
class MultiSwitchPlatformBroadcast : public MultiSwitchBroadcast {
 protected:
  void CustomAwake() override;
};

}  // namespace Brannick::Ui
