/*
 * Checks the items themselves: the codes that create them, the messages for codes that can't be
 * read, and what a hit does to iron shields and casters. A code is a short name, with a parameter
 * after a semicolon if the item takes one. The factory finds the class by name and number of
 * parameters, then reads the parameter, and the item can give its state and parameters back.
 */
#include "battle/engine/grid/items.h"

#include <gmock/gmock.h>

#include "battle/engine/grid/factory_grid_items.h"
#include "tests/support/battle/recorded_log.h"
#include "tests/support/battle/test_grid.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(ItemsTest, CodesCreateItemsWithTheirState) {
  const RecordedLog log;
  struct Case {
    std::string_view code;
    std::string_view name;
    std::string_view state;
    ConstructorData data;
  };
  // A colour can be given by name or by number, and both give the same item. The state of an iron
  // shield shows whether it has a gem: SN without one, SY and the colour with one.
  const Case cases[] = {
      {"CI;Blue", "ColorItem", "CIB", {ElementColor::Blue}},
      {"CI;3", "ColorItem", "CIB", {ElementColor::Blue}},
      {"S;2", "Shield", "S2", {2}},
      {"W;1", "Wall", "W1", {1}},
      {"CH;2", "Chains", "CH2", {2}},
      {"C;1", "Cloud", "C1", {1}},
      {"I;3", "Ice", "I3", {3}},
      {"IS", "IronShield", "SN", {}},
      {"IS;Green", "IronShield", "SYG", {ElementColor::Green}},
      {"K", "Key", "K", {}},
      {"MM2", "MovableMob2X2", "MM2", {}},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.code);
    const Ref<ItemBase> item = FactoryGridItems().GetInstance(each.code);
    // Ends the test if no item was created, because the next lines dereference it.
    ASSERT_TRUE(item);
    EXPECT_EQ(item->Class().name, each.name);
    EXPECT_EQ(item->GetItemStateAsString(), each.state);
    EXPECT_EQ(item->GetConstructorData(), each.data);
  }
  EXPECT_THAT(log.lines, IsEmpty());
  // A wall is a kind of shield, so code that looks for shields finds walls too.
  EXPECT_TRUE(FactoryGridItems().GetInstance("W;1")->Is<Shield>());
  EXPECT_EQ(New<ColorItem>(ElementColor::Red)->ToString(), "ColorItem Color:Red");
}

TEST(ItemsTest, InvalidCodesAreLogged) {
  const RecordedLog log;
  // The first five fail because no class has that name with that number of parameters: CI needs
  // one, K takes none, and names are case-sensitive. The last three find a class, but the
  // parameter isn't a colour or a number it can use.
  for (const std::string_view code : {"CI", "K;1", "Q", "ci;Red", "", "CI;Reed", "CI;5", "S;x"})
    EXPECT_FALSE(FactoryGridItems().GetInstance(code)) << code;
  EXPECT_THAT(log.lines,
              ElementsAre("Can't find class that represent code: CI with parameters: ",
                          "Can't find class that represent code: K with parameters: 1",
                          "Can't find class that represent code: Q with parameters: ",
                          "Can't find class that represent code: ci with parameters: Red",
                          "Can't find class that represent code:  with parameters: ",
                          "Can't read the parameters of code: CI with parameters: Reed",
                          "Can't read the parameters of code: CI with parameters: 5",
                          "Can't read the parameters of code: S with parameters: x"));
}

TEST(ItemsTest, AGemIsRemovedOnce) {
  TestGrid test("IS;Blue");
  // The reference stays valid after the hit, because the shield loses its gem but stays on the
  // grid.
  IronShield& shield = test.Top<IronShield>(0, 0);
  EXPECT_THAT(shield.GetMatchReactionColors(), ElementsAre(ElementColor::Blue));
  EXPECT_THAT(shield.GetBombReactionColors(), ElementsAre(ElementColor::Blue));
  shield.Destroy(true, nullptr);
  EXPECT_FALSE(shield.HasGem());
  // Without the gem no colour is left to react to, whether from a match or from a bomb.
  EXPECT_THAT(shield.GetMatchReactionColors(), IsEmpty());
  EXPECT_THAT(shield.GetBombReactionColors(), IsEmpty());
  EXPECT_EQ(test.Picture(), "SN");
}

TEST(ItemsTest, CastersOnlyReport) {
  const RecordedLog log;
  TestGrid test(R"(
    CA1 CA2 .
    .   .   .
  )");
  const Ref<ItemBase> small = test.At(0, 0).GetTopItem();
  // The caster covers four slots from (1;0) on, and (2;1) is the last of them. A covered slot
  // gives the same item as the corner where it was placed.
  const Ref<ItemBase> wide = test.At(2, 1).GetTopItem();
  // The small caster stays on the board however the first argument is set.
  EXPECT_FALSE(small->Destroy(true, nullptr));
  EXPECT_FALSE(small->Destroy(false, nullptr));
  EXPECT_FALSE(small->IsDestroyed());
  // The wide caster takes two hits and leaves with the third.
  for (const bool gone : {false, false, true})
    EXPECT_EQ(wide->Destroy(true, nullptr), gone);
  EXPECT_EQ(test.Picture(), "CA1 . .\n. . .");
  EXPECT_EQ(test.gatherer.Commands().Size(), 4u);
  const std::string text = "NotImplementedException DoAction Brannick.Core.Battle.";
  // The small caster reports for both of its hits, the wide one once for its three.
  EXPECT_THAT(log.lines, ElementsAre(text + "Caster1X1", text + "Caster1X1", text + "Caster2X2"));
}

}  // namespace
}  // namespace Brannick::Core::Battle
