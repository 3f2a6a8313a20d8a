#pragma once

#include <cstdint>

namespace Brannick::Core::Battle {

// Counts the bombs that go off in one action. From the second one on, each bomb raises the damage
// of the attacks that follow in the action.
class ComboMultiplier final {
 public:
  ComboMultiplier(double baseMultiplier, double incrementValue)
      : _baseMultiplier(baseMultiplier + 1.0), _incrementValue(incrementValue) {}

  void IncrementComboMultiplier() { ++_incrementCounter; }
  void ResetComboMultiplier() { _incrementCounter = 0; }
  double GetComboMultiplier() const {
    if (_incrementCounter == 0) return _baseMultiplier;
    return _baseMultiplier + _incrementValue * (_incrementCounter - 1);
  }
  std::int32_t GetComboNumber() const { return _incrementCounter; }

 private:
  double _baseMultiplier;
  double _incrementValue;
  std::int32_t _incrementCounter = 0;
};

}  // namespace Brannick::Core::Battle
