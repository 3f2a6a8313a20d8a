/*
 * Checks the run-time description of item classes with Gem, a small item made for this test. Its
 * ItemClass holds a name, a base class, tags and a table of constructors; type tests read the
 * tags, and Create looks for a constructor that fits the given parameters. An item can report its
 * own parameters, which lets a class build an equal copy.
 */
#include "battle/engine/grid/item_class.h"

#include <gtest/gtest.h>

#include "battle/engine/grid/item.h"

namespace Brannick::Core::Battle {
namespace {

// An item with or without a colour.
class Gem : public ItemBase {
 public:
  static constexpr ItemTag kTag = ItemTag::ColorItem;
  // Only declared here, because the constructor table in its definition needs the complete class.
  static const ItemClass kClass;

  Gem() : ItemBase(kClass) {}
  explicit Gem(ElementColor color) : ItemBase(kClass), _data{color} {}

  // Must match what the constructor was given, or Create would build a different item from it.
  ConstructorData GetConstructorData() const override { return _data; }

 private:
  ConstructorData _data;
};
constexpr ItemConstructor kGemConstructors[] = {ConstructorOf<Gem>(),
                                                ConstructorOf<Gem, ElementColor>()};
// Gem inherits from ItemBase alone; it is movable through its tag.
constexpr ItemClass Gem::kClass{"Gem", "G", ItemBase::kClass, TagsOf(kTag, ItemTag::IMovable),
                                kGemConstructors};

TEST(ItemClassTest, ClassesAndTraitsAreTestedAlike) {
  const Ref<ItemBase> gem = New<Gem>();
  EXPECT_TRUE(gem->Is<ItemBase>() && gem->Is<Gem>() && gem->Is<IMovable>());
  EXPECT_FALSE(gem->Is<IBlockClick>() || gem->Is<ItemBaseWithStatesBase>());
  EXPECT_EQ(gem->As<IMovable>(), gem.get());
  EXPECT_EQ(gem->Class().FullName(), "Brannick.Core.Battle.Gem");
}

TEST(ItemClassTest, BuildsAnItemFromTheParametersOfAnother) {
  const Ref<ItemBase> plain = Gem::kClass.Create({});
  const Ref<ItemBase> blue = Gem::kClass.Create({ElementColor::Blue});
  ASSERT_TRUE(plain && blue);
  const Ref<ItemBase> copy = blue->Class().Create(blue->GetConstructorData());
  EXPECT_TRUE(ItemEqualityComparer::Equals(blue.get(), copy.get()));
  // Items that compare equal must have equal hash codes to work as keys.
  EXPECT_EQ(ItemEqualityComparer::GetHashCode(*blue), ItemEqualityComparer::GetHashCode(*copy));
  EXPECT_FALSE(ItemEqualityComparer::Equals(blue.get(), plain.get()));
  // Two null pointers are not equal, unlike in a plain pointer comparison.
  EXPECT_FALSE(ItemEqualityComparer::Equals(nullptr, nullptr));

  // Both calls fail: a number isn't a colour, and no constructor takes two values.
  EXPECT_FALSE(Gem::kClass.Create({3}));
  EXPECT_FALSE(Gem::kClass.Create({ElementColor::Blue, ElementColor::Blue}));
}

TEST(ItemClassTest, ParametersAreEqualByKindAndValue) {
  const auto equal = [](const ConstructorData& a, const ConstructorData& b) {
    return ItemConstructorEqualityComparer::Equals(&a, &b);
  };
  EXPECT_TRUE(equal({}, {}));
  EXPECT_TRUE(equal({3}, {3}));
  // Blue has the number 3 in item codes, yet the number and the colour stay different kinds of
  // value. The same goes for 1 and true.
  EXPECT_FALSE(equal({3}, {ElementColor::Blue}));
  EXPECT_FALSE(equal({1}, {true}));
  EXPECT_FALSE(equal({3}, {3, 3}));
  EXPECT_FALSE(ItemConstructorEqualityComparer::Equals(nullptr, nullptr));
}

}  // namespace
}  // namespace Brannick::Core::Battle
