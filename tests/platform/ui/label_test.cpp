#include "platform/ui/label.h"

#include <gmock/gmock.h>

#include "base/text.h"
#include "platform/ui/fitters.h"
#include "platform/ui/font.h"
#include "ui_fixture.h"

namespace Platform {
namespace {

class LabelTest : public UiFixture {
 protected:
  Label& _label = Make<Label>("label", {-100, -50, 200, 100});
};

TEST_F(LabelTest, OnlyUnknownTagsAreShown) {
  struct Case {
    std::string Text, Shown;
    size_t Letters;
  };
  for (const Case& each :
       std::initializer_list<Case>{{"Level <b>3</b>", "Level 3", 6},
                                   {"<sprite name=\"Gold\"> 120", "[Gold] 120", 3},
                                   {"<sprite=\"TextIcons\" index=\"29\">", "[29]", 0},
                                   {"12<space=2> / <color=#FF000080>40</color>", "12 / 40", 5},
                                   {"a<br>b", "a\nb", 2},
                                   {"a<br>b<br>", "a\nb", 2},
                                   {"1 < 2 > 0", "1 < 2 > 0", 5},
                                   {"[<none>] <hero>", "[<none>] <hero>", 14},
                                   {"<color=nothing>x", "<color=nothing>x", 16},
                                   {"<size=nan>x", "<size=nan>x", 11},
                                   {"<noparse><b></noparse>", "<b>", 3},
                                   {"</color></size></b>ok", "ok", 2},
                                   {"<", "<", 1}}) {
    _label.SetText(each.Text);
    EXPECT_EQ(_label.ShownText(), each.Shown);
    EXPECT_EQ(_label.LetterCount(), each.Letters) << each.Text;
  }
  _label.SetRichText(false);
  _label.SetText("<b>raw</b>");
  EXPECT_EQ(_label.ShownText(), "<b>raw</b>");
}

TEST_F(LabelTest, TagsSetSizesAndColours) {
  _label.SetFontSize(20);
  _label.SetText("a<color=#f00><size=50%>b<color=green><size=+10>c</size></color>d</size>e");
  const auto& characters = _label.Characters();
  ASSERT_EQ(characters.size(), 5u);
  const float sizes[] = {20, 10, 30, 10, 20};
  for (size_t i = 0; i < 5; ++i)
    EXPECT_EQ(characters[i].Item.Size, sizes[i]) << i;
  EXPECT_EQ(characters[1].Item.Color, (Color{1, 0, 0, 1}));
  EXPECT_EQ(characters[2].Item.Color, (Color{0, 1, 0, 1}));
  EXPECT_EQ(characters[3].Item.Color, (Color{1, 0, 0, 1}));
  EXPECT_EQ(characters[1].Baseline, characters[4].Baseline);
}

TEST_F(LabelTest, InlineSpritesCountAsCharacters) {
  _label.SetText("<sprite name=\"Gold\">1<b>2</b>3");
  _label.SetVisibleCharacters(3);
  EXPECT_EQ(_label.ShownText(), "[Gold]12");
  EXPECT_EQ(_label.CharacterCount(), 4u);
}

TEST_F(LabelTest, LineBreaksBeforeTheWordThatNoLongerFits) {
  _label.SetFontSize(20);
  _label.SetAlignment(Alignment::UpperLeft);
  const float width = _label.PreferredSizeWithin(INFINITY).X;
  EXPECT_EQ(width, 0);
  _label.SetText("one two three");
  const Vector2 whole = _label.PreferredSizeWithin(INFINITY);
  EXPECT_EQ(_label.PreferredSizeWithin(whole.X), whole)
      << "the text fits into its own preferred size";
  _label.Rectangle().SetSize({whole.X - 1, 200});
  ASSERT_EQ(_label.Lines().size(), 2u);
  EXPECT_EQ(_label.Lines()[1].First, 8u);
  EXPECT_EQ(_label.Characters()[8].Corners[0].X, _label.Rectangle().Rect().X);
  EXPECT_EQ(_label.PreferredHeight(), 2 * whole.Y);
  for (const char* const text : {"one two\u00A0three", "一二三四\u00A0！"}) {
    _label.SetText(text);
    _label.Rectangle().SetSize({_label.PreferredSizeWithin(INFINITY).X - 1, 200});
    ASSERT_EQ(_label.Lines().size(), 2u);
    EXPECT_EQ(_label.Lines()[1].First, text[0] == 'o' ? 4u : 3u)
        << "the line must not break at a no-break space";
  }
  _label.SetText("one two three");
  _label.Rectangle().SetSize({1, 200});
  EXPECT_EQ(_label.Lines().size(), 11u) << "each letter has its own line";
  _label.SetWraps(false);
  EXPECT_EQ(_label.Lines().size(), 1u);
  EXPECT_FLOAT_EQ(_label.TextBounds().Width, whole.X);
}

TEST_F(LabelTest, CentredLinesAreAboutEquallyLong) {
  _label.SetFontSize(20);
  _label.SetText("one two three four five");
  const float width = _label.PreferredSizeWithin(INFINITY).X;
  _label.Rectangle().SetSize({width - 1, 200});
  ASSERT_EQ(_label.Lines().size(), 2u);
  EXPECT_EQ(_label.Lines()[1].First, 14u) << "before \"four\"";
  _label.SetText("one two three four\nfive");
  ASSERT_EQ(_label.Lines().size(), 2u);
  EXPECT_EQ(_label.Lines()[1].First, 19u) << "the line only breaks where the text has a line break";
}

TEST_F(LabelTest, FitterFollowsTheText) {
  auto& fitter = _label.Object().Add<SizeFitter>();
  fitter.SetHorizontalFit(Fit::PreferredSize);
  fitter.SetVerticalFit(Fit::PreferredSize);
  _label.SetText("12");
  _driver.Step();
  const Vector2 small = _label.Rectangle().Size();
  _label.SetText("1234");
  _driver.Step();
  EXPECT_FLOAT_EQ(_label.Rectangle().Width(), 2 * small.X);
  EXPECT_EQ(_label.Rectangle().Height(), small.Y);
}

TEST_F(LabelTest, FindsTheLinkUnderThePointer) {
  _label.SetFontSize(20);
  _label.SetText("Go to <link=\"panel:Missions;tab:2\">missions</link> or not");
  const auto at = [&](size_t index) {
    const auto& corners = _label.Characters()[index].Corners;
    return _label.LinkAt((corners[0] + corners[2]) / 2 + Vector2{500, 500});
  };
  ASSERT_TRUE(at(8));
  EXPECT_EQ(at(8)->Id, "panel:Missions;tab:2");
  EXPECT_EQ(at(8)->Text, "missions");
  EXPECT_FALSE(at(2));
  EXPECT_FALSE(at(16));
}

TEST_F(LabelTest, LettersHaveTheWidthsOfTheirTypeface) {
  const Font& font = Font::Standard();
  EXPECT_GT(font.AdvanceOf('M'), 2 * font.AdvanceOf('i'));
  EXPECT_GT(font.LineHeight(), 1);
  _label.SetFontSize(100);
  _label.SetText("Mi");
  EXPECT_NEAR(_label.PreferredWidth(), 100 * (font.AdvanceOf('M') + font.AdvanceOf('i')), 0.1F);
}

TEST_F(LabelTest, LettersWithoutATypefaceAreBoxesInBoldTextsToo) {
  constexpr char32_t unknown = 0x10FFFD;
  const Font& font = Font::Standard();
  EXPECT_EQ(font.GlyphOf(unknown, true).Index, 0U);
  EXPECT_EQ(font.GlyphOf(unknown, true).Face, font.GlyphOf(unknown, false).Face);
}

TEST_F(LabelTest, LettersAreKernedAndDigitsAreNot) {
  const auto widthOf = [&](const char* text) {
    _label.SetText(text);
    return _label.PreferredWidth();
  };
  for (const bool isBold : {false, true}) {
    _label.SetBold(isBold);
    if (isBold) {  // the regular typeface of newer Debian releases has no kerning
      EXPECT_LT(widthOf("To"), 0.97F * (widthOf("T") + widthOf("o")));
    }
    EXPECT_FLOAT_EQ(widthOf("<color=red>T</color>o"), widthOf("To"));
    EXPECT_FLOAT_EQ(widthOf("17"), widthOf("1") + widthOf("7"))
        << "a number doesn't move while it counts up";
  }
}

TEST_F(LabelTest, HebrewAndArabicRunFromRightToLeft) {
  _label.SetFontSize(20);
  _label.SetAlignment(Alignment::MiddleLeft);
  // The text as it is shown, from left to right. "|" stands for an inline sprite.
  const auto shown = [&] {
    std::vector<Label::Character> characters = _label.Characters();
    std::ranges::stable_sort(characters, {}, [](const auto& each) { return each.Corners[0].X; });
    std::string text;
    for (const Label::Character& each : characters)
      Base::AppendCodePoint(text, each.Item.IsSprite() ? U'|' : each.Item.Letter);
    return text;
  };
  struct Case {
    const char* Text;
    const char* Shown;
  };
  for (const Case& each : std::initializer_list<Case>{
           {"אבג דה", "הד גבא"},
           {"אב 12!", "!12 בא"},
           {"אב ", " בא"},
           {"Beat אב גד now", "Beat דג בא now"},
           {"<color=red>א</color>ב <sprite name=\"Cup\">12", "בא |12"},
       }) {
    _label.SetText(each.Text);
    EXPECT_EQ(shown(), each.Shown);
    EXPECT_FLOAT_EQ(_label.TextBounds().X, -100);
  }
  _label.SetText("(א)");
  EXPECT_EQ(_label.Characters()[0].Item.Glyphs[0].Index, Font::Standard().GlyphOf(')').Index);
  _label.SetText("א<space=10>ב");
  const auto& [first, second] = std::tie(_label.Characters()[0], _label.Characters()[1]);
  EXPECT_NEAR(first.Corners[0].X - second.Corners[3].X, 10, 0.01F);

  // Lines break in the order of the text, not in the order in which it is shown.
  _label.SetText("Beat אבגד הוזח");
  _label.Rectangle().SetSize({_label.PreferredWidth() - 1, 100});
  ASSERT_EQ(_label.Lines().size(), 2U);
  EXPECT_EQ(_label.Lines()[1].First, 10U);
  EXPECT_EQ(_label.Characters()[10].Item.Letter, U'ה');
  EXPECT_NEAR(_label.Characters()[5].Corners[3].X, _label.Lines()[0].Extent.Right(), 0.01F);
}

TEST_F(LabelTest, ArabicLettersAreJoined) {
  if (Font::Standard().GlyphOf(U'ب').Index == 0) GTEST_SKIP() << "no typeface has Arabic letters";
  _label.SetText("بب سلا");
  const auto& characters = _label.Characters();
  const auto glyph = [&](size_t i) { return characters[i].Item.Glyphs[0].Index; };
  EXPECT_NE(glyph(0), glyph(1)) << "the same letter at the beginning and at the end";
  EXPECT_TRUE(characters[5].Item.Glyphs.empty()) << "one glyph shows the last two letters";
  EXPECT_EQ(characters[5].Corners[0].X, characters[5].Corners[3].X);
}

TEST_F(LabelTest, ShrinksToFitAndEndsInDotsWhenThatIsNotEnough) {
  _label.SetFontSize(40);
  _label.SetSmallestFontSize(20);
  _label.SetText("One word");
  EXPECT_EQ(_label.Characters()[0].Item.Size, 40);
  _label.SetText("Some more words");
  const float size = _label.Characters()[0].Item.Size;
  EXPECT_TRUE(size < 40 && size > 20) << size;
  EXPECT_LE(_label.TextBounds().Height, 100);
  _label.SetText(
      "Far too many words for a label as small as this one will ever be, whatever one does");
  const auto& characters = _label.Characters();
  EXPECT_EQ(characters.size(), _label.CharacterCount())
      << "characters that don't fit are only hidden";
  const auto cut =
      std::ranges::find(characters, U'\u2026', [](const auto& each) { return each.Item.Letter; });
  ASSERT_NE(cut, characters.end());
  EXPECT_EQ(cut->Item.Size, 20);
  EXPECT_EQ((cut + 1)->Item.Size, 0);
  EXPECT_LE(cut->Corners[3].X, 100);
  EXPECT_GE(_label.Lines().back().Extent.Y, -50.01F);
}

TEST_F(LabelTest, JapaneseLinesBreakBetweenPhrases) {
  _label.SetFontSize(30);
  _label.SetAlignment(Alignment::MiddleLeft);
  const auto secondLine = [&](const char* text) -> size_t {
    _label.SetText(text);
    return _label.Lines().size() < 2 ? 0 : _label.Lines()[1].First;
  };
  EXPECT_EQ(secondLine("日本語の文章を書く"), 4U) << "between 日本語の and 文章を";
  EXPECT_EQ(secondLine("日本語の文章 and words"), 7U) << "an English word stays whole";
  EXPECT_EQ(secondLine("日本語の文12回書く"), 5U) << "a number stays with what it counts";
  EXPECT_EQ(secondLine("大きなトランク"), 3U) << "a foreign word stays whole";
  // A phrase that is longer than a line can break between its letters.
  EXPECT_EQ(secondLine("始めなければならない"), 6U);
  EXPECT_EQ(secondLine("始めな「ければ」ならない"), 3U) << "no line ends with an opening quote";
}

TEST_F(LabelTest, MovedCharactersStayUntilTheNextChange) {
  _label.SetText("ab");
  const uint32_t version = _label.Version();
  const auto before = _label.Characters()[1].Corners;
  _label.MoveCharacter(1, {});
  EXPECT_EQ(_label.Characters()[1].Corners[2], Vector2{});
  _label.PutCharactersBack();
  EXPECT_EQ(_label.Characters()[1].Corners, before);
  _label.MoveCharacter(1, {});
  EXPECT_EQ(_label.Version(), version);
  _label.Rectangle().SetSize({300, 100});
  EXPECT_NE(_label.Version(), version);
  EXPECT_EQ(_label.Characters()[1].Corners, before);
  _label.Rectangle().SetPivot({0, 0.5F});
  EXPECT_EQ(_label.Characters()[1].Corners[0], (before[0] + Vector2{150, 0}));
}

}  // namespace
}  // namespace Platform
