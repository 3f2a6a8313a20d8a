#include "platform/ui/text_field.h"

#include <algorithm>

#include "base/text.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/camera.h"
#include "platform/ui/label.h"
#include "platform/ui/text_cursor.h"

namespace Platform {
namespace {

const Registered<TextField, IKeyboardTarget> registered;

}  // namespace

void TextField::SetText(const std::string& text) {
  _text = WithinLimit(text);
  Show();
}

std::string TextField::WithinLimit(std::string_view text) const {
  const size_t limit = _characterLimit > 0 ? static_cast<size_t>(_characterLimit) : text.size();
  return Base::ReplaceInvalidUtf8(Base::Part(text, 0, limit));
}

bool TextField::Accepts(char32_t letter) const {
  if (letter == '\n') return _isMultiLine;
  return letter >= ' ' && letter != 0x7F;
}

void TextField::Change(std::string text) {
  if (text == _text) return;
  _text = std::move(text);
  Show();
  _onValueChanged(_text);
}

void TextField::Show() {
  if (_label) {
    _label->SetRichText(false);
    _label->SetText(_text + _unfinished);
    KeepEndInView();
  }
  if (_cursor) _cursor->Follow(Base::CodePointCount(_unfinished));
  if (_placeholder && _placeholder != _label) {
    _placeholder->SetEnabled(_text.empty() && _unfinished.empty());
  }
}

// Shows the end of a line that is longer than the field.
void TextField::KeepEndInView() {
  if (_isMultiLine) return;
  _label->SetWraps(false);
  const bool isLonger = _label->PreferredWidth() > _label->Rectangle().Width();
  if (isLonger) {
    if (!_usualAlignment) _usualAlignment = _label->Alignment();
    _label->SetAlignment(_label->RunsFromRight() ? Alignment::MiddleLeft : Alignment::MiddleRight);
  } else if (_usualAlignment) {
    _label->SetAlignment(*std::exchange(_usualAlignment, std::nullopt));
  }
}

bool TextField::IsFocused() const {
  return Input::Current().Focus() == this;
}

void TextField::Focus() {
  if (IsUsable()) Input::Current().SetFocus(this);
}

void TextField::LeaveFocus() {
  if (IsFocused()) Input::Current().SetFocus(nullptr);
}

void TextField::OnPointerClick(PointerEvent&) {
  Focus();
}

void TextField::OnFocusGained() {
  if (_label) _cursor = &TextCursor::MakeFor(*_label);
  RefreshState();
  _onSelected(_text);
}

void TextField::OnFocusLost() {
  if (_cursor) Destroy(&_cursor->Object());
  _cursor = nullptr;
  OnComposed("");
  RefreshState();
  _onEndEdit(_text);
}

void TextField::OnComposed(std::string_view unfinished) {
  if (unfinished == _unfinished) return;
  _unfinished = unfinished;
  Show();
}

Rect TextField::PlaceOnScreen() const {
  const auto corners = Rectangle().WorldCorners();
  const Vector2 low = Camera::Main().WorldToScreenPoint(corners[0]).Flat();
  const Vector2 size = Camera::Main().WorldToScreenPoint(corners[2]).Flat() - low;
  return {low.X, low.Y, size.X, size.Y};
}

void TextField::OnTyped(std::string_view text) {
  if (!IsUsable()) return;
  std::string typed = _text;
  while (!text.empty()) {
    const char32_t letter = Base::TakeCodePoint(text);
    if (Accepts(letter)) Base::AppendCodePoint(typed, letter);
  }
  Change(WithinLimit(typed));
}

void TextField::OnErased() {
  if (!IsUsable() || _text.empty()) return;
  Change(std::string(Base::Part(_text, 0, Base::CodePointCount(_text) - 1)));
}

void TextField::OnSubmitted() {
  if (_isMultiLine) return OnTyped("\n");
  LeaveFocus();
}

void TextField::OnEnabled() {
  Selectable::OnEnabled();
  Show();
}

void TextField::OnDisabled() {
  LeaveFocus();
  Selectable::OnDisabled();
}

void TextField::Describe(Fields& fields) {
  Selectable::Describe(fields);
  fields(FIELDS(_text, _characterLimit, _isMultiLine, _label, _onSelected, _onValueChanged,
                _onEndEdit));
  fields.Optional(FIELDS(_placeholder));
  fields.Call("SetText", &TextField::SetText);
  fields.Call("Focus", &TextField::Focus);
}

}  // namespace Platform
