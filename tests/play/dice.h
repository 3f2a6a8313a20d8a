#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <random>

namespace Brannick::Core::Battle {

// Random choices for setting up and playing a battle. The battle itself has another random source.
class Dice {
 public:
  explicit Dice(std::int32_t seed) : _source(static_cast<std::uint32_t>(seed)) {}

  // Returns a number from 0 to `end`, without `end`.
  std::int32_t Below(std::size_t end) { return static_cast<std::int32_t>(_source() % end); }
  // Returns a number from `first` to `last`, both included.
  std::int32_t From(std::int32_t first, std::int32_t last) {
    return first + Below(static_cast<std::size_t>(last - first + 1));
  }
  bool Chance(std::int32_t percent) { return Below(100) < percent; }
  template <typename Things>
  decltype(auto) Pick(const Things& things) {
    return things[static_cast<std::size_t>(Below(std::size(things)))];
  }
  template <typename Enum>
  Enum Any(Enum last, Enum first = {}) {
    return static_cast<Enum>(
        From(static_cast<std::int32_t>(first), static_cast<std::int32_t>(last)));
  }
  template <typename Enum>
  std::optional<Enum> Maybe(Enum last, Enum first = {}) {
    if (Chance(50)) return std::nullopt;
    return Any(last, first);
  }

 private:
  std::mt19937 _source;
};

}  // namespace Brannick::Core::Battle
