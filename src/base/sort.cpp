/*
 * Computes a stable order of `count` items as a list of positions and leaves the items alone.
 * Insertion sort orders runs of 8, then each pass merges neighbouring runs into a second buffer
 * and swaps the two.
 */
#include "base/sort.h"

#include <algorithm>
#include <numeric>

namespace Base::Detail {

namespace {

using Position = std::uint32_t;

// A merge sort that stays within the range even if the comparison contradicts itself. Standard
// algorithms may leave the range in this case.
struct Merger {
  Before before;
  const void* context;

  void InsertionSort(Position* first, Position* last) const {
    for (Position* next = first; next != last; ++next) {
      const Position moving = *next;
      Position* hole = next;
      while (hole != first && before(context, moving, hole[-1])) {
        *hole = hole[-1];
        --hole;
      }
      *hole = moving;
    }
  }

  void Merge(const Position* left, const Position* middle, const Position* last,
             Position* out) const {
    const Position* right = middle;
    // The right item goes first only if it belongs strictly before the left one, so equal items
    // keep their order.
    while (left != middle && right != last) {
      *out++ = before(context, *right, *left) ? *right++ : *left++;
    }
    std::copy(right, last, std::copy(left, middle, out));
  }
};

}  // namespace

std::vector<Position> SortedPositions(std::size_t count, Before before, const void* context) {
  constexpr std::size_t kRun = 8;
  const Merger merger{before, context};
  std::vector<Position> positions(count);
  std::iota(positions.begin(), positions.end(), Position{0});
  for (std::size_t at = 0; at < count; at += kRun) {
    merger.InsertionSort(positions.data() + at, positions.data() + std::min(at + kRun, count));
  }
  std::vector<Position> merged(count > kRun ? count : 0);
  for (std::size_t run = kRun; run < count; run *= 2) {
    // With 20 items and runs of 8, the first merge joins 0-7 with 8-15. The second has 16-19 and
    // an empty right side, so it only copies. The next pass joins 0-15 with 16-19.
    for (std::size_t at = 0; at < count; at += 2 * run) {
      const Position* all = positions.data();
      merger.Merge(all + at, all + std::min(at + run, count), all + std::min(at + 2 * run, count),
                   merged.data() + at);
    }
    positions.swap(merged);
  }
  return positions;
}

}  // namespace Base::Detail
