/*
 * Checks the lookup that turns a source and a target colour into a hit type and a damage factor,
 * which is 1 plus the number of the rule: -0.25 gives a weak attack with 0.75.
 */
#include "battle/engine/controllers/element_color_damage_modifiers.h"

#include <gtest/gtest.h>

namespace Brannick::Core::Battle {
namespace {

TEST(ElementColorDamageModifiersTest, TheFirstRuleOfAPairDecides) {
  using enum ElementColor;
  using enum ChangeHealthType;
  // Green against red is listed twice, and its first rule, 0, hides the later 0.5. Red against red
  // has no rule and gets 1.0, too.
  const ElementColorDamageModifiers modifiers(
      {{Blue, Red, 0.5}, {Red, Blue, -0.25}, {Green, Red, 0}, {Green, Red, 0.5}, {Red, Green, -1}});
  const auto get = [&](ElementColor source, ElementColor target) {
    return modifiers.GetElementColorModificator(source, target);
  };
  EXPECT_EQ(get(Blue, Red), std::pair(StrongAttack, 1.5));
  EXPECT_EQ(get(Red, Blue), std::pair(WeakAttack, 0.75));
  EXPECT_EQ(get(Green, Red), std::pair(NormalAttack, 1.0));
  EXPECT_EQ(get(Red, Green), std::pair(WeakAttack, 0.0));
  EXPECT_EQ(get(Red, Red), std::pair(NormalAttack, 1.0));
}

}  // namespace
}  // namespace Brannick::Core::Battle
