#pragma once

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <utility>

#include "base/arithmetic.h"
#include "battle/engine/core/forward.h"
#include "battle/engine/core/math_extension.h"

namespace Brannick::Core::Battle {

// A change of a stat. To remove a modifier, pass the same object with which it was added.
template <typename T>
class StatModifier final : public Shared {
 public:
  explicit StatModifier(T value) : _value(value) {}
  T Value() const { return _value; }

 private:
  T _value;
};

// A stat that modifiers can change. The bounds only apply to the final value, after all modifiers.
template <typename T>
class StatTracker final {
 public:
  StatTracker(T baseValue, T minValue, T maxValue)
      : _originalValue(baseValue), _minValue(minValue), _maxValue(maxValue) {
    UpdateCurrentValue();
  }

  T OriginalValue() const { return _originalValue; }
  T CurrentValue() const { return _currentValue; }
  T MinValue() const { return _minValue; }
  T MaxValue() const { return _maxValue; }

  void AddModifier(Ref<StatModifier<T>> modifier) {
    _modifiers.push_back(std::move(modifier));
    UpdateCurrentValue();
  }
  void RemoveModifier(const StatModifier<T>& modifier) {
    const auto found = std::ranges::find_if(
        _modifiers, [&](const Ref<StatModifier<T>>& each) { return each == &modifier; });
    if (found == _modifiers.end()) return;
    _modifiers.erase(found);
    UpdateCurrentValue();
  }
  void Reset() {
    _modifiers.clear();
    UpdateCurrentValue();
  }

 private:
  static T Add(T a, T b) {
    if constexpr (std::integral<T>) {
      return Base::SaturatingAdd(a, b);
    } else {
      return a + b;
    }
  }
  void UpdateCurrentValue() {
    T value = _originalValue;
    for (const Ref<StatModifier<T>>& modifier : _modifiers)
      value = Add(value, modifier->Value());
    _currentValue = MathExtension::Clamp(value, _minValue, _maxValue);
  }

  T _originalValue;
  T _currentValue{};
  T _minValue;
  T _maxValue;
  List<Ref<StatModifier<T>>> _modifiers;
};

template <typename T>
using IStatTracker = StatTracker<T>;
using StatTrackerDouble = StatTracker<double>;
using StatTrackerLong = StatTracker<std::int64_t>;

}  // namespace Brannick::Core::Battle
