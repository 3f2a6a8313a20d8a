/*
 * Plays a minimal tile game on one array: a tap finds a tile with an equal neighbour, empties its
 * whole group, lets the tiles above fall and draws new ones. Between taps no tile is empty,
 * because each change ends with a refill.
 */
#include "bench/battle/bare_board.h"

namespace Bench {

namespace {

constexpr std::uint8_t kEmpty = 255;

}  // namespace

BareBoard::BareBoard(Brannick::Core::Battle::IRandom& random) : _random(random) {
  _tiles.fill(kEmpty);
  Refill();
}

int BareBoard::Tap() {
  for (int tries = 0; tries < kWidth * kHeight; ++tries) {
    // 17 and 49 have no common factor, so 49 tries visit each tile once. From 0 the first stop is
    // 17, which is x 3, y 2.
    _next = (_next + 17) % (kWidth * kHeight);
    const int x = _next % kWidth;
    const int y = _next / kWidth;
    if (!HasPartner(x, y)) continue;
    const int size = Clear(x, y);
    Refill();
    return size;
  }
  // No two neighbours match, so a new board is drawn and the tap counts as 0.
  _tiles.fill(kEmpty);
  Refill();
  return 0;
}

bool BareBoard::HasPartner(int x, int y) {
  const std::uint8_t color = At(x, y);
  return (y > 0 && At(x, y - 1) == color) || (y + 1 < kHeight && At(x, y + 1) == color) ||
         (x + 1 < kWidth && At(x + 1, y) == color) || (x > 0 && At(x - 1, y) == color);
}

int BareBoard::Clear(int x, int y) {
  struct Place {
    std::int8_t x, y;
  };
  std::array<Place, kWidth * kHeight> found;
  const std::uint8_t color = At(x, y);
  std::size_t count = 0;
  const auto take = [&](int toX, int toY) {
    if (toX < 0 || toY < 0 || toX == kWidth || toY == kHeight || At(toX, toY) != color) return;
    // Emptying the tile at once keeps it from being taken twice, so `found` cannot overflow. The
    // list is also the queue of the loop below.
    At(toX, toY) = kEmpty;
    found[count++] = {static_cast<std::int8_t>(toX), static_cast<std::int8_t>(toY)};
  };
  take(x, y);
  for (std::size_t i = 0; i < count; ++i) {
    const Place at = found[i];
    take(at.x, at.y - 1);
    take(at.x, at.y + 1);
    take(at.x + 1, at.y);
    take(at.x - 1, at.y);
  }
  return static_cast<int>(count);
}

void BareBoard::Refill() {
  for (int x = 0; x < kWidth; ++x) {
    // Row 6 is the bottom. Kept tiles move down to `to` in order, and the rows left above are
    // overwritten with new tiles.
    int to = kHeight - 1;
    for (int y = kHeight - 1; y >= 0; --y) {
      if (At(x, y) != kEmpty) At(x, to--) = At(x, y);
    }
    for (; to >= 0; --to)
      At(x, to) = static_cast<std::uint8_t>(_random.RangeInt(0, 5));
  }
}

}  // namespace Bench
