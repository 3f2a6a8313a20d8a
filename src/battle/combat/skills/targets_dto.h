#pragma once

#include <cstdint>

#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// The possible targets of one effect. If there are more than MaxTargets, the player picks that
// many.
struct TargetsDTO {
  List<ISkillTarget*> Targets;
  std::int32_t MaxTargets = 0;
};

}  // namespace Brannick::Core::Battle
