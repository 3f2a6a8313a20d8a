/*
 * Keeps one running entry per pair of match size and colour, found by linear search.
 */
#include "battle/engine/grid/matches_counter.h"

#include <algorithm>

namespace Brannick::Core::Battle {

void MatchesCounter::AddMatch(std::int64_t itemsCount, ElementColor elementColor,
                              std::int64_t damage) {
  auto match = std::ranges::find_if(_matches, [&](const MatchTypeData& each) {
    return each.BlocksCount == itemsCount && each.Color == elementColor;
  });
  if (match == _matches.end()) match = _matches.insert(match, {itemsCount, elementColor});
  ++match->MatchesCount;
  // Unsigned arithmetic gives the magnitude, so -5 adds 5, and even the lowest int64 value is
  // negated without signed overflow.
  const auto size = static_cast<std::uint64_t>(damage);
  match->Damages += damage < 0 ? 0 - size : size;
}

}  // namespace Brannick::Core::Battle
