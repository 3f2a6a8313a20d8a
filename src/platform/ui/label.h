#pragma once

#include <array>
#include <string>
#include <vector>

#include "platform/ui/graphic.h"
#include "platform/ui/layout_group.h"
#include "platform/ui/text_layout.h"

namespace Platform {

// A text on a canvas. It may contain tags for colours, sizes, inline sprites and links.
class Label : public Graphic, public ILayoutElement {
 public:
  const std::string& Text() const { return _text; }
  void SetText(std::string text);
  void SetRichText(bool isRichText);
  float FontSize() const { return _fontSize; }
  void SetFontSize(float size);
  // If this is greater than 0, a text that doesn't fit into the rectangle may shrink to this font
  // size. If it still doesn't fit, it ends in "…".
  float SmallestFontSize() const { return _smallestFontSize; }
  void SetSmallestFontSize(float size);
  bool IsBold() const { return _isBold; }
  void SetBold(bool isBold);
  Platform::Alignment Alignment() const { return _alignment; }
  void SetAlignment(Platform::Alignment alignment);
  // Whether lines break at the rectangle's edge.
  bool Wraps() const { return _wraps; }
  void SetWraps(bool wraps);

  // Only this many characters are shown. Inline sprites count as characters.
  int VisibleCharacters() const { return _visibleCharacters; }
  void SetVisibleCharacters(int count) { _visibleCharacters = count; }
  static constexpr int kAllCharacters = 99999;

  // Characters and lines with their positions in the label's own space.
  using Character = TextCharacter;
  using Line = TextLine;

  // Returns the length of the text without its tags. Inline sprites count as characters.
  size_t CharacterCount() const { return Content().Items.size(); }
  // Returns the number of characters that are neither blanks nor inline sprites.
  size_t LetterCount() const;
  const std::vector<Character>& Characters() const;
  const std::vector<Line>& Lines() const;
  Rect TextBounds() const;
  const std::vector<TextSprite>& Sprites() const { return Content().Sprites; }
  const std::vector<TextLink>& Links() const { return Content().Links; }
  // Whether the text as a whole runs from right to left, such as a name in Arabic.
  bool RunsFromRight() const { return Content().RunsFromRight; }
  // Returns the visible part of the text, with inline sprites as "[Gold]".
  std::string ShownText() const;
  // Returns the link at a point of the screen, or null.
  const TextLink* LinkAt(Vector2 screen) const;

  // A number that changes when the text, the rectangle or a setting gives the characters new
  // positions. New positions also undo `MoveCharacter`.
  uint32_t Version() const { return _version; }
  void MoveCharacter(size_t index, const std::array<Vector2, 4>& corners);
  void PutCharactersBack() { _isPlaced = false; }

  // Returns the size that the text needs if its lines break at this width.
  Vector2 PreferredSizeWithin(float width) const;
  float PreferredWidth() const override;
  float PreferredHeight() const override;

  void Draw(Drawing& drawing) const override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnRectangleChanged() override { Forget(); }
  void Describe(Fields& fields) override;

 private:
  const RichText& Content() const;
  TextStyle Style() const;
  TextLayout& Placed() const;
  void Forget();
  void Change();

  std::string _text;
  bool _isRichText = true;
  float _fontSize = 36;
  float _smallestFontSize = 0;
  bool _isBold = false;
  Platform::Alignment _alignment = Platform::Alignment::MiddleCenter;
  bool _wraps = true;
  int _visibleCharacters = kAllCharacters;

  // Computed when first needed.
  mutable RichText _content;
  mutable TextLayout _layout;
  mutable bool _isRead = false;
  mutable bool _isPlaced = false;
  uint32_t _version = 0;
};

}  // namespace Platform
