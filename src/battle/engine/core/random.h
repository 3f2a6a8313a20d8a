#pragma once

#include <array>
#include <cstdint>

namespace Brannick::Core::Battle {

class IRandom {
 public:
  // Returns a number from min to max, both included, in steps of 0.0001.
  float Range(float min, float max) { return RangeFloat(min, max); }
  double Range(double min, double max) { return RangeDouble(min, max); }
  // Returns a number from min to max - 1, or min if both are equal.
  std::int32_t Range(std::int32_t min, std::int32_t max) { return RangeInt(min, max); }

  virtual float RangeFloat(float min, float max) = 0;
  virtual double RangeDouble(double min, double max) = 0;
  virtual std::int32_t RangeInt(std::int32_t min, std::int32_t max) = 0;

 protected:
  ~IRandom() = default;
};

// The random source of a battle. All instances share one generator, and each new instance restarts
// it. So nothing else may create an instance while a battle runs.
class Random final : public IRandom {
 public:
  static constexpr std::int32_t FLOAT_SHIFT = 10000;
  static constexpr std::int32_t DOUBLE_SHIFT = 10000;

  Random();
  explicit Random(std::int32_t seed);

  std::int32_t Seed() const { return _seed; }

  float RangeFloat(float min, float max) override;
  double RangeDouble(double min, double max) override;
  std::int32_t RangeInt(std::int32_t min, std::int32_t max) override;

 private:
  // A subtractive generator over a table of 55 numbers.
  class Generator {
   public:
    explicit Generator(std::int32_t seed);
    std::int32_t Next();

   private:
    std::array<std::int32_t, 56> _table{};
    std::int32_t _next = 0;
    std::int32_t _nextp = 21;
  };

  static Generator& Current();

  std::int32_t _seed;
};

}  // namespace Brannick::Core::Battle
