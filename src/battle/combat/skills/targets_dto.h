#pragma once

#include <cstdint>

#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// The targets chosen for one effect, and how many of them the effect takes.
struct TargetsDTO {
  List<ISkillTarget*> Targets;
  std::int32_t MaxTargets = 0;
};

}  // namespace Brannick::Core::Battle
