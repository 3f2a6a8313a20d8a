/*
 * Keeps a button's caption in step with its tag and text, and the size of its letters in step with
 * its height. The pair is stored in fields, so a layout can fill it before the button wakes;
 * waking then passes it to the caption.
 */
#include "ui/toolkit/buttons/text_button.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/theme/auto_part.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/labels/text_setter.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<TextButton> registered;

}  // namespace

void TextButton::SetText(std::string tag, std::string text) {
  _tag = std::move(tag);
  _text = std::move(text);
  // Without a caption the pair is still stored, so OnAwake can show it if the caption is set by
  // then.
  if (!_caption) return;
  _caption->Setup(_tag, _text);
  _caption->SetTextNoParams();
}

void TextButton::OnAwake() {
  Button::OnAwake();
  FitText();
  if (!_tag.empty() || !_text.empty()) SetText(_tag, _text);
}

void TextButton::OnRectangleChanged() {
  Button::OnRectangleChanged();
  FitText();
}

void TextButton::FitText() const {
  const auto* const outer =
      Object().Parent() ? Object().Parent()->Get<Platform::AutoPart>() : nullptr;
  if (!_caption || (outer && outer->Kind() == Platform::AutoKind::Menu)) return;
  Platform::Label* const label = _caption->Object().Get<Platform::Label>();
  if (label && _caption->Object().Get<Platform::AutoPart>()) {
    // A height of 100 gives a size of 44, unless the label's smallest size is larger.
    label->SetFontSize(std::max(Rectangle().Rect().Height * 0.44F, label->SmallestFontSize()));
  }
}

void TextButton::Describe(Platform::Fields& fields) {
  Button::Describe(fields);
  fields(FIELDS(_tag, _text, _caption));
}

}  // namespace Brannick::Ui
