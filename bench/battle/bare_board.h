#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

#include "bench/battle/board.h"

namespace Bench {

// The least that a tap on the largest board can cost: find the group, clear it, let tiles fall,
// fill up from the battle's random source.
class BareBoard {
 public:
  static constexpr int kWidth = kLargestBoard.X;
  static constexpr int kHeight = kLargestBoard.Y;

  explicit BareBoard(Brannick::Core::Battle::IRandom& random);

  // Taps the next tile that has a partner; gives the size of its group.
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
