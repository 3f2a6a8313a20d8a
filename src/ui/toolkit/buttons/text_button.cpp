#include "ui/toolkit/buttons/text_button.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "ui/toolkit/labels/text_setter.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<TextButton> registered;

}  // namespace

void TextButton::SetText(std::string tag, std::string text) {
  _tag = std::move(tag);
  _text = std::move(text);
  if (!_caption) return;
  _caption->Setup(_tag, _text);
  _caption->SetTextNoParams();
}

void TextButton::OnAwake() {
  Button::OnAwake();
  if (!_tag.empty() || !_text.empty()) SetText(_tag, _text);
}

void TextButton::Describe(Platform::Fields& fields) {
  Button::Describe(fields);
  fields(FIELDS(_tag, _text, _caption));
}

}  // namespace Brannick::Ui
