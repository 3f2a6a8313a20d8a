/*
 * Sets up a text label with the translation tag and default text of the current state. Texts
 * without parameters are shown at once; the others wait for `SetText`.
 */
#include "ui/toolkit/switches/multi_switch_text.h"

#include "base/format.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<MultiSwitchText> registered;

}  // namespace

void TextSetterConfig::Describe(Platform::Fields& fields) {
  fields(FIELDS(TranslationTag, DefaultValue));
}

void MultiSwitchText::SetStateInternal(int oldValue, int newValue, Mode) {
  // Null for a repeated state too, so setting it again doesn't discard parameters that are already
  // shown.
  const TextSetterConfig* const text = NewEntry(_texts, oldValue, newValue);
  if (!text || !_textSetter) return;
  _textSetter->Setup(text->TranslationTag, text->DefaultValue);
  // Formatting without arguments succeeds only if the default text needs none. The translation
  // isn't tested, so a default text has to need parameters whenever its translation does.
  if (Base::TryFormat(text->DefaultValue, {})) _textSetter->SetText({});
}

void MultiSwitchText::SetText(TextSetter::Parameters parameters) const {
  if (_textSetter) _textSetter->SetText(std::move(parameters));
}

void MultiSwitchText::Describe(Platform::Fields& fields) {
  BasicMultiSwitch::Describe(fields);
  fields.SameObject(FIELDS(_textSetter));
  fields.PerState(FIELDS(_texts));
}

}  // namespace Brannick::Ui
