#pragma once

#include <algorithm>

#include "base/event.h"

namespace Brannick::BattleScene {

// A stat of a combatant as the screen shows it.
template <class T>
class VanticHeroStat {
 public:
  struct Values {
    T Original{};
    T Current{};
    T Min{};
    T Max{};
  };

  // Also removes all listeners of OnChange.
  void Setup(const Values& values) {
    _onChange.Clear();
    _values = values;
    SetCurrent(values.Current);
  }
  T Original() const { return _values.Original; }
  T Current() const { return _values.Current; }
  T Min() const { return _values.Min; }
  T Max() const { return _values.Max; }
  void SetCurrent(T value) {
    _values.Current = std::clamp(value, _values.Min, _values.Max);
    _onChange(_values.Original, _values.Current);
  }
  // Called with the original value and the new current value.
  Base::Event<T, T>& OnChange() { return _onChange; }

 private:
  Values _values;
  Base::Event<T, T> _onChange;
};

}  // namespace Brannick::BattleScene
