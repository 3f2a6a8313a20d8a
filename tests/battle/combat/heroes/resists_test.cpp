/*
 * Checks that a list of resists lets the first entry matching a class decide with a single random
 * draw, and that an empty list draws nothing.
 */
#include "battle/combat/heroes/resists.h"

#include <gtest/gtest.h>

#include "battle/engine/core/element_color.h"
#include "tests/support/battle/scripted_random.h"

namespace Brannick::Core::Battle {
namespace {

struct Thing {
  const ClassDescription& type;
  const ClassDescription& Class() const { return type; }
};
constexpr ClassDescription kBase{"Base"};
constexpr ClassDescription kDerived{"Derived", &kBase};

TEST(ResistsTest, TheFirstMatchDecidesAloneAndAnEmptyListDrawsNothing) {
  ScriptedRandom random;
  EXPECT_FALSE(Resists<Thing>({}).CanResist({kBase}));
  EXPECT_TRUE(random.Draws().empty());

  Resists<Thing>::ResistsList list;
  list.push_back(std::make_unique<ResistType<Thing>>(random, 0, kBase));
  list.push_back(std::make_unique<ResistAllTypes<Thing>>(random, 50));
  const Resists<Thing> resists(std::move(list));
  // A draw equal to the chance still resists. The base class stops at its entry with chance 0 and
  // never reaches the 50. The derived class does not match that entry and gets the 50.
  random.Answer({0.0001, 0, 50, 50.0001});
  EXPECT_FALSE(resists.CanResist({kBase}));
  EXPECT_TRUE(resists.CanResist({kBase}));
  EXPECT_TRUE(resists.CanResist({kDerived}));
  EXPECT_FALSE(resists.CanResist({kDerived}));
  EXPECT_EQ(random.Draws().size(), 4u);
}

}  // namespace
}  // namespace Brannick::Core::Battle
