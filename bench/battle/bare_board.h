#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

#include "battle/engine/core/random.h"

namespace Bench {

// A board of 7 x 7 tiles that does only what a tap needs: finds the group, clears it, lets tiles
// fall, and fills up from the battle's random source. The benchmarks of the game's real boards are
// compared with it.
class BareBoard {
 public:
  static constexpr int kWidth = 7;
  static constexpr int kHeight = 7;

  explicit BareBoard(Brannick::Core::Battle::IRandom& random);

  // Taps the next tile with a neighbour of its colour, and returns the size of the group.
  int Tap();

 private:
  std::uint8_t& At(int x, int y) { return _tiles[static_cast<std::size_t>(y * kWidth + x)]; }
  bool HasPartner(int x, int y);
  int Clear(int x, int y);
  void Refill();

  Brannick::Core::Battle::IRandom& _random;
  std::array<std::uint8_t, kWidth * kHeight> _tiles{};
  int _next = 0;
};

}  // namespace Bench
