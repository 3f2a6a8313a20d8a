/*
 * Checks the conversion of enum values to names and numbers and back, using an enum with a gap in
 * its values.
 */
#include "base/enum_names.h"

#include <gtest/gtest.h>

namespace Colours {

enum class Colour : std::uint8_t { None, Red, Deep = 200 };

// Stands in the namespace of the enum, where argument-dependent lookup can find it.
constexpr auto EnumNames(Colour) {
  using enum Colour;
  return std::to_array<Base::EnumEntry>({{None, "NULL"}, {Red, "Red"}, {Deep, "Deep"}});
}

TEST(EnumNames, ConvertToTextAndBack) {
  EXPECT_EQ(Base::EnumText(Colour::None), "NULL");
  EXPECT_EQ(Base::EnumText(Colour::Deep), "Deep");
  // A value without a name becomes its number as text, whereas EnumName gives an empty string.
  EXPECT_EQ(Base::EnumText(Colour{7}), "7");
  EXPECT_EQ(Base::EnumName(Colour{7}), "");
  EXPECT_EQ(Base::ParseEnum<Colour>("Red"), Colour::Red);
  EXPECT_EQ(Base::ParseEnum<Colour>("200"), Colour::Deep);
  EXPECT_EQ(Base::ParseEnum<Colour>("7"), Colour{7});
  // Names are case-sensitive, and a number must fill the whole text and fit into the underlying
  // type, here 0 to 255.
  for (const char* text : {"red", "", "256", "-1", "1x", "99999999999999999999"}) {
    EXPECT_EQ(Base::ParseEnum<Colour>(text), std::nullopt) << text;
  }
  EXPECT_EQ(Base::EnumFromNumber<Colour>(1), Colour::Red);
  // Cut down to 8 bits, 257 would become 1 and pass for Red, so the range must be checked first.
  EXPECT_EQ(Base::EnumFromNumber<Colour>(257), std::nullopt);
  EXPECT_EQ(Base::kEnumEntries<Colour>.size(), 3u);
}

}  // namespace Colours
