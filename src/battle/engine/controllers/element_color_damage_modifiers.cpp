/*
 * Finds the damage factor for an ordered pair of colours, where the first matching rule wins and
 * swapping the colours needs a rule of its own.
 */
#include "battle/engine/controllers/element_color_damage_modifiers.h"

#include <algorithm>

#include "battle/engine/core/math_extension.h"

namespace Brannick::Core::Battle {

std::pair<ChangeHealthType, double> ElementColorDamageModifiers::GetElementColorModificator(
    ElementColor source, ElementColor target) const {
  const auto rule = std::ranges::find_if(
      _rules, [&](const Rule& each) { return each.Source == source && each.Target == target; });
  if (rule == _rules.end() || MathExtension::Approximately(rule->Modificator, 0.0)) {
    return {ChangeHealthType::NormalAttack, 1.0};
  }
  // A Modificator of 0.5 gives 1.5 and StrongAttack, and -0.25 gives 0.75 and WeakAttack.
  const double multiplier = rule->Modificator + 1.0;
  return {multiplier > 1.0 ? ChangeHealthType::StrongAttack : ChangeHealthType::WeakAttack,
          multiplier};
}

}  // namespace Brannick::Core::Battle
