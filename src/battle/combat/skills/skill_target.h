#pragma once

#include <optional>
#include <string>

#include "battle/combat/heroes/resists.h"
#include "battle/engine/core/element_color.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// Anything that uses skills: a hero, a consumable or sudden death.
class ISkillCaster {
 public:
  virtual std::optional<ElementColor> SkillColor() const = 0;
  // For logs.
  virtual std::string ToString() const = 0;
  // Returns this caster if it is a hero, else null.
  virtual IBattleHero* AsHero() { return nullptr; }
  virtual bool IsSuddenDeathController() const { return false; }

 protected:
  ~ISkillCaster() = default;
};

// Anything that a skill can be applied to: a hero or a slot of the grid.
class ISkillTarget {
 public:
  // Null for a target that resists nothing.
  virtual const IResists<ISkillBehaviour>* SkillsResists() const = 0;
  // Return this target if it is a hero or a slot, else null.
  virtual IBattleHero* AsHero() { return nullptr; }
  virtual Slot* AsSlot() { return nullptr; }

 protected:
  ~ISkillTarget() = default;
};

}  // namespace Brannick::Core::Battle
