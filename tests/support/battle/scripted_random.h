#pragma once

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <utility>
#include <vector>

#include "battle/engine/core/random.h"

namespace Brannick::Core::Battle {

// Returns the numbers that a test gives it, and after them always the lower end of the range.
class ScriptedRandom final : public IRandom {
 public:
  ScriptedRandom(std::initializer_list<double> answers = {}) : _answers(answers) {}

  void Answer(std::initializer_list<double> answers) {
    _answers.insert(_answers.end(), answers.begin(), answers.end());
  }
  // The ranges that were asked for, in order.
  const std::vector<std::pair<double, double>>& Draws() const { return _draws; }

  // These throw if the next number is out of range.
  float RangeFloat(float min, float max) override;
  double RangeDouble(double min, double max) override;
  std::int32_t RangeInt(std::int32_t min, std::int32_t max) override;

 private:
  double Next(double min, double max, bool withMax);

  std::vector<double> _answers;
  std::size_t _next = 0;
  std::vector<std::pair<double, double>> _draws;
};

}  // namespace Brannick::Core::Battle
