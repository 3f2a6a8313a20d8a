#include "platform/ui/text_cursor.h"

#include <cmath>

#include "platform/fields/class_info.h"
#include "platform/frame/runtime.h"
#include "platform/picture/drawing.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"

namespace Platform {
namespace {

const Registered<TextCursor> registered;

constexpr double kBlink = 1;     // in seconds; the caret is visible for the first half
constexpr float kWidth = 0.08F;  // width of the caret, relative to the font size

}  // namespace

TextCursor& TextCursor::MakeFor(Label& label) {
  GameObject& object = GameObject::Create("Cursor", &label.Object());
  RectTransform& rectangle = *object.Transform().AsRectangle();
  rectangle.SetPivot(label.Rectangle().Pivot());
  rectangle.SetAnchors({0, 0}, {1, 1});
  rectangle.SetAnchoredPosition({});
  rectangle.SetSizeDelta({});
  auto& cursor = object.Add<TextCursor>();
  cursor.SetRayCastTarget(false);
  cursor._label = &label;
  cursor.Follow(0);
  return cursor;
}

void TextCursor::Follow(size_t unfinishedLetters) {
  _unfinishedLetters = unfinishedLetters;
  _start = Runtime::Current().Time().UnscaledTime;
}

void TextCursor::Draw(Drawing& drawing) const {
  const Label* const label = _label.Get();
  if (!label || label->Lines().empty()) return;
  const std::vector<Label::Character>& characters = label->Characters();
  const Rect& line = label->Lines().back().Extent;
  const float width = label->FontSize() * kWidth;
  const Platform::Color color = label->DrawnColor();
  for (size_t i = characters.size() - std::min(_unfinishedLetters, characters.size());
       i < characters.size(); ++i) {
    const auto& corners = characters[i].Corners;
    drawing.Add({corners[0].X, corners[0].Y, corners[3].X - corners[0].X, width / 2}, color);
  }
  const double time = Runtime::Current().Time().UnscaledTime - _start;
  if (std::fmod(time, kBlink) >= kBlink / 2) return;
  const bool isAtStart = characters.empty() || characters.back().Item.Letter == '\n';
  float left = (isAtStart ? line.X : characters.back().Corners[3].X) + width / 2;
  if (!isAtStart && characters.back().Item.RunsFromRight())
    left = characters.back().Corners[0].X - width * 3 / 2;
  drawing.Add({left, line.Y + line.Height * 0.1F, width, line.Height * 0.8F}, color);
}

}  // namespace Platform
