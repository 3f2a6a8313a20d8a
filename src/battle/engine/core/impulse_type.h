#pragma once

#include <cstdint>

namespace Brannick::Core::Battle {

// How the scene pushes the items of the board when a bomb explodes or is created.
enum class ImpulseType : std::int32_t {
  None = 0,
  ExplosionImpulse = 1,
  DiodeBombImpulse = 2,
  GiantBombImpulse = 3,
  MergeImpulse = 4,
  BigCrossBombImpulse = 5,
};

}  // namespace Brannick::Core::Battle
