#pragma once

#include <cstdint>

namespace Brannick::Core::Battle {

// How a blast pushes the rest of the board in the scene.
enum class ImpulseType : std::int32_t {
  None = 0,
  ExplosionImpulse = 1,
  DiodeBombImpulse = 2,
  GiantBombImpulse = 3,
  MergeImpulse = 4,
  BigCrossBombImpulse = 5,
};

}  // namespace Brannick::Core::Battle
