/*
 * Checks the text helpers: repairing and walking UTF-8, cutting and trimming by code points,
 * splitting and replacing, case conversion and name order. Digests and Base64 are checked against
 * known pairs of input and output.
 */
#include "base/text.h"

#include <gtest/gtest.h>

#include "base/base64.h"
#include "base/digest.h"
#include "base/sort.h"

namespace {

TEST(Text, ReplacesInvalidSequences) {
  struct Case {
    std::string_view bytes;
    const char* text;
  };
  // The start of a sequence that breaks off is replaced as one piece, so E2 82 gives one mark. A
  // byte that cannot follow its predecessor counts separately: A0 is not allowed after ED, which
  // makes three marks.
  const Case cases[] = {
      {"plain äß€😀", "plain äß€😀"},
      {"a\xFFz", "a|z"},
      {"after plain text \xFF and before it", "after plain text | and before it"},
      {"\xC0\xAF", "||"},            // overlong encoding
      {"\xED\xA0\x80", "|||"},       // half of a surrogate pair
      {"\xF4\x90\x80\x80", "||||"},  // past the last code point
      {"\xE2\x82", "|"},             // incomplete sequence
      {"\xE2\x82z\xF0\x9F\x98", "|z|"},
  };
  for (const Case& c : cases) {
    EXPECT_EQ(Base::ReplaceInvalidUtf8(c.bytes, "|"), c.text);
    // No input contains the mark itself, so the text is unchanged exactly when the bytes were
    // valid.
    EXPECT_EQ(Base::IsValidUtf8(c.bytes), c.bytes == c.text);
  }
}

TEST(Text, EncodesAndDecodesCodePoints) {
  // These values lie on both sides of each step in length, from one to four bytes, and end with
  // the last code point.
  for (const char32_t c :
       {U'a', U'\x7F', U'\x80', U'\x7FF', U'\x800', U'\xFFFF', U'\x10000', U'\x10FFFF'}) {
    std::string text;
    Base::AppendCodePoint(text, c);
    std::string_view rest = text;
    EXPECT_EQ(Base::TakeCodePoint(rest), c);
    // `TakeCodePoint` also shortens the view by the bytes it has read.
    EXPECT_TRUE(rest.empty());
  }
  std::string text;
  Base::AppendCodePoint(text, 0xD800);
  EXPECT_EQ(text, "\uFFFD");
}

TEST(Text, CutsBetweenCodePoints) {
  EXPECT_EQ(Base::CodePointCount("a€😀"), 3u);
  // Positions and lengths count code points: the two characters taken here occupy seven bytes.
  EXPECT_EQ(Base::Part("a€😀b", 1, 2), "€😀");
  EXPECT_EQ(Base::Part("a€😀b", 2), "😀b");
  EXPECT_EQ(Base::Part("a€", 5, 1), "");
  EXPECT_EQ(Base::Part("a€", 0, 0), "");
  EXPECT_EQ(Base::Trim(" \t\u00A0 a b \u3000\n"), "a b");
  EXPECT_EQ(Base::Trim("a\u3000"), "a");
  EXPECT_EQ(Base::Trim(" \n"), "");
}

TEST(Text, SplitsAndJoins) {
  using Parts = std::vector<std::string_view>;
  EXPECT_EQ(Base::Split("a;;b;", ";"), (Parts{"a", "", "b", ""}));
  EXPECT_EQ(Base::Split("", ";"), Parts{""});
  EXPECT_EQ(Base::Join(std::vector<std::string>{"", "b", "c"}, ", "), ", b, c");
  // The search runs from left to right and goes on after each match, leaving the last "a".
  // Inserted text is not searched again, or the next case would never end.
  EXPECT_EQ(Base::ReplaceAll("aaa", "aa", "b"), "ba");
  EXPECT_EQ(Base::ReplaceAll("xax", "x", "xx"), "xxaxx");
  EXPECT_EQ(Base::ReplaceAll("abc", "", "x"), "abc");
}

TEST(Text, ConvertsCaseAndSortsNames) {
  EXPECT_EQ(Base::ToUpper("straße éa"), "STRASSE ÉA");
  EXPECT_EQ(Base::ToLower("ÄI"), "äi");
  // The two spellings differ in their number of letters, so converting letter by letter would not
  // be enough.
  EXPECT_TRUE(Base::EqualIgnoringCase("STRASSE", "straße"));
  EXPECT_FALSE(Base::EqualIgnoringCase("a", "b"));
  EXPECT_EQ(Base::CompareNames("Zoe", "Zoe"), 0);
  std::vector<std::string> names = {"Zoe", "émile", "Emil", "adam", "Ömer", "Adam", "Oz"};
  Base::StableSort(names, Base::CompareNames);
  // Accents do not move a name away from its base letter: "Ömer" sorts among the O names, before
  // "Oz".
  EXPECT_EQ(names,
            (std::vector<std::string>{"adam", "Adam", "Emil", "émile", "Ömer", "Oz", "Zoe"}));
}

TEST(Digest, WritesLowerCaseHexadecimal) {
  EXPECT_EQ(Base::Md5(""), "d41d8cd98f00b204e9800998ecf8427e");
  EXPECT_EQ(Base::Md5("abc"), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_EQ(Base::Sha1("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
  EXPECT_EQ(Base::Sha1(std::vector<std::uint8_t>{'a', 'b', 'c'}), Base::Sha1("abc"));
}

TEST(Base64, EncodesAndDecodes) {
  // One, two or no bytes left over after groups of three give two, one or no padding signs. The
  // last case reaches the end of the alphabet, including the slash.
  const std::pair<const char*, const char*> cases[] = {
      {"", ""},        {"f", "Zg=="},        {"fo", "Zm8="},
      {"foo", "Zm9v"}, {"foob", "Zm9vYg=="}, {"\xFF\xFE\xFB", "//77"}};
  for (const auto& [bytes, text] : cases) {
    const std::string_view view = bytes;
    const std::vector<std::uint8_t> expected(view.begin(), view.end());
    EXPECT_EQ(Base::ToBase64(expected), text);
    EXPECT_EQ(Base::FromBase64(text), expected);
  }
  EXPECT_EQ(Base::FromBase64("Zm\r\n9v "), Base::FromBase64("Zm9v"));
  // These have a wrong length, misplaced padding or a sign outside the alphabet. Padding is
  // required, so "Zg" is refused too.
  for (const char* text : {"Z", "Zg", "Zg=", "Zg===", "Z===", "=", "Zg==Zg==", "Zm9-"}) {
    EXPECT_EQ(Base::FromBase64(text), std::nullopt) << text;
  }
}

}  // namespace
