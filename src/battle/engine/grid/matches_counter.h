#pragma once

#include <cstdint>

#include "battle/engine/core/element_color.h"
#include "battle/engine/core/pool.h"

namespace Brannick::Core::Battle {

// Counts the matches of a battle by size and colour, for the report at its end.
class MatchesCounter {
 public:
  struct MatchTypeData {
    std::int64_t BlocksCount = 0;
    ElementColor Color = ElementColor::Red;
    std::int64_t MatchesCount = 0;
    std::uint64_t Damages = 0;
  };

  void AddMatch(std::int64_t itemsCount, ElementColor elementColor, std::int64_t damage);
  // In the order of the first match of each kind.
  const List<MatchTypeData>& GetMatchDataAsList() const { return _matches; }
  void Clear() { _matches.clear(); }

 private:
  List<MatchTypeData> _matches;
};

}  // namespace Brannick::Core::Battle
