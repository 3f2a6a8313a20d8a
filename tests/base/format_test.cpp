/*
 * Checks the filling of numbered placeholders with optional width and number format, and the
 * errors for invalid formats.
 */
#include "base/format.h"

#include <gtest/gtest.h>

namespace {

enum class Side { None, Left };
constexpr auto EnumNames(Side) {
  return std::to_array<Base::EnumEntry>({{Side::None, "NULL"}, {Side::Left, "Left"}});
}

TEST(Format, FillsPlaceholders) {
  EXPECT_EQ(Base::Format("plain"), "plain");
  EXPECT_EQ(Base::Format("{0}/{1}", 3, std::uint64_t{10}), "3/10");
  EXPECT_EQ(Base::Format("{1} {0} {1}", "a", std::string("b")), "b a b");
  // Two hexadecimal digits each: 255 gives FF, and 10 is padded to 0A.
  EXPECT_EQ(Base::Format("#{0:X2}{1:X2}", std::uint8_t{255}, 10), "#FF0A");
  EXPECT_EQ(Base::Format("{0:N1} {0}", 1234.56f), "1,234.6 1234.56");
  // Doubled braces stand for single ones, so the three on each side are one literal brace and one
  // of the placeholder.
  EXPECT_EQ(Base::Format("{{{0}}} {{}}", true), "{True} {}");
  EXPECT_EQ(Base::Format("{0} {1} {2}", Side::Left, Side::None, Side{5}), "Left NULL 5");
  // Width counts characters, not bytes: "äö" has four bytes in UTF-8 but still gets two spaces. A
  // negative width pads on the right, and a small one cuts nothing. The tie 2.25 is rounded up to
  // 2.3.
  EXPECT_EQ(Base::Format("[{0,4}] [{0,-4}] [{0,1}] [{1,6:F1}]", "äö", 2.25),
            "[  äö] [äö  ] [äö] [   2.3]");
  EXPECT_EQ(Base::Format("{0}{1}", nullptr, 'x'), "x");
}

TEST(TryFormat, ReportsInvalidFormats) {
  const std::vector<Base::FormatArgument> arguments = {1.5, "text"};
  EXPECT_EQ(Base::TryFormat("{0} {1:N2}", arguments).text, "1.5 text");
  // With two arguments, {2} is just out of range, and {0:X} fails because argument 0 is the
  // fraction 1.5. A failure leaves no partial text.
  for (const char* format : {"{", "}", "a{0", "{x}", "{}", "{2}", "{0:X}", "{0,}", "{0,a}", "{-1}",
                             "{0:F2", "{99999999999999999999}", "{0,1000}", "{0 1}"}) {
    const Base::FormatResult result = Base::TryFormat(format, arguments);
    EXPECT_FALSE(result) << format;
    EXPECT_EQ(result.text, "") << format;
    EXPECT_NE(result.error, "") << format;
  }
  EXPECT_EQ(Base::TryFormat("ab {7}", arguments).error, "No argument 7 before character 6");
}

}  // namespace
