/*
 * Fills a label from a format, which a translation can replace, and from the parameters set last.
 * `CustomAwake` finds the label and adds the component to the shared `TranslatedTexts`, which
 * calls `Refresh` on its texts when the language changes. `Refresh` translates again and shows the
 * stored parameters in the new format. `Setup` changes only the tag and the format; the label
 * follows at the next call that shows a text.
 */
#include "ui/toolkit/labels/text_setter.h"

#include <array>

#include "app/contract/service_locator.h"
#include "base/text.h"
#include "framework/core/engine/game_object_extensions.h"
#include "model/texts/language_manager.h"
#include "model/texts/localization.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "services/log/glog.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<TextSetter> registered;

constexpr std::string_view kFirstPlace = "{0}";

// Whether the format has words to translate. "x{0:N0}" or the markup of a picture is the same in
// every language.
bool HasWords(std::string_view format) {
  int letters = 0;
  bool isOutside = true;
  for (const char letter : format) {
    if (letter == '{' || letter == '<') isOutside = false;
    const bool isLetter = (letter >= 'A' && letter <= 'Z') || (letter >= 'a' && letter <= 'z');
    // Counts letters in a row outside brackets. "x{0:N0}" gets to 1 and falls back to 0 at the
    // brace, while "Lv {0}" reaches 2 at the "v".
    letters = isOutside && isLetter ? letters + 1 : 0;
    if (letters == 2) return true;
    if (letter == '}' || letter == '>') isOutside = true;
  }
  return false;
}

}  // namespace

// Updates all texts when the player changes the language. The texts share one subscription to this
// event, because adding a subscription to thousands of others would be slow.
class TranslatedTexts final : public Platform::RuntimeSystem, public Base::Living {
 public:
  static TranslatedTexts& Current() {
    return Platform::Runtime::Current().System<TranslatedTexts>();
  }

  void Add(TextSetter& text, Model::LanguageManager* languages) {
    if (languages) {
      languages->LanguageChangedEvent.SubscribeOnceAsWeak({this, &TranslatedTexts::OnChanged});
    }
    // Each text knows its place in the list, so `Remove` needs no search.
    text._index = _texts.size();
    _texts.push_back(&text);
  }

  void Remove(const TextSetter& text) {
    // Fills the gap with the last text: removing B from A, B, C, D gives A, D, C, and D's index
    // becomes 1. This also works if the text is itself the last one. The text must be in the list.
    TextSetter* const last = _texts.back();
    last->_index = text._index;
    _texts[text._index] = last;
    _texts.pop_back();
  }

 private:
  // A refresh must not create or destroy texts, since a change to the list could invalidate the
  // loop's iterators.
  void OnChanged(const Ostrel::Core::EventArgs&) const {
    for (TextSetter* const text : _texts)
      text->Refresh();
  }

  std::vector<TextSetter*> _texts;
};

void TextSetter::CustomAwake() {
  SceneObject::CustomAwake();
  // A label set by the layout takes precedence over the one found on the object.
  if (!_label) _label = Object().Get<Platform::Label>();
  const auto* const services = ServiceLocator();
  TranslatedTexts::Current().Add(*this, services ? services->LanguageManager() : nullptr);
  Refresh();
}

void TextSetter::OnDestroyed() {
  TranslatedTexts::Current().Remove(*this);
}

void TextSetter::Setup(std::string translationTag, std::string textFormat) {
  _translationTag = std::move(translationTag);
  _textFormat = std::move(textFormat);
  Translate();
}

void TextSetter::Translate() {
  const auto* const services = ServiceLocator();
  if (_translationTag.empty() || !services || !services->Localization()) return;
  // Without a translation the present format stays, so the format given to `Setup` serves as a
  // fallback.
  if (auto text = services->Localization()->TryTranslate(_translationTag)) {
    _textFormat = std::move(*text);
  }
}

void TextSetter::Refresh() {
  if (_translationTag.empty() && HasWords(_textFormat)) {
    GLog::Warning("empty translation tag in: " +
                      Ostrel::Vantic::GameObjectExtensions::GetHierarchy(&Object()),
                  this);
  }
  Translate();
  // Without parameters, a format is shown only if it needs none. "{0} of {1}" leaves the label as
  // it is until parameters arrive. The trial with ten empty arguments tells such a format from one
  // whose braces can't be filled at all.
  if (_parameters) {
    Show(Fill(*_parameters));
  } else if (Base::FormatResult text = Base::TryFormat(_textFormat, {}); !text.text.empty()) {
    Show(std::move(text.text));  // the format has no placeholders
  } else if (!Base::TryFormat(_textFormat, std::array<Base::FormatArgument, 10>())) {
    Show(_textFormat);  // the format's braces aren't placeholders
  }
}

void TextSetter::SetText(Parameters parameters) {
  _parameters = std::move(parameters);
  Show(Fill(*_parameters));
}

std::string TextSetter::Fill(const Parameters& parameters) const {
  if (_textFormat.empty()) {
    // Without a format the parameters are joined by spaces, so "3" and "5" give "3 5". Empty ones
    // at the start add no space.
    std::string text;
    for (const Base::FormatArgument& parameter : parameters)
      text += (text.empty() ? "" : " ") + parameter.Text().value_or("");
    return text;
  }
  Base::FormatResult filled = Base::TryFormat(_textFormat, parameters);
  if (filled) return std::move(filled.text);
  GLog::Error(
      "Error while formatting text.", this,
      {"Exception: " + filled.error, "Format: " + _textFormat, "Text tag: " + _translationTag,
       "Parameters count: " + std::to_string(parameters.size())});
  // The label then shows the raw format instead of nothing.
  return _textFormat;
}

void TextSetter::SetOneParameter(std::string parameter) {
  // Stored as well, so that a later `Refresh` can fill it into a new format.
  _parameters = {parameter};
  if (!_textFormat.empty()) {
    // Replaces the exact characters "{0}" only: "x{0}" with "5" gives "x5", but "{0:N0}" would
    // stay as it is.
    return Show(Base::ReplaceAll(_textFormat, kFirstPlace, parameter));
  }
  // If there is neither a format nor a tag, the text is the parameter itself.
  if (_translationTag.empty()) return Show(std::move(parameter));
  // Reached if there is a tag but still no format. The label is then cleared, so that no old text
  // remains.
  GLog::Warning("Tried to set text parameters but this text has no format", this);
  Show("");
}

void TextSetter::SetTextNoParams() {
  // Placeholders appear as they are written. Stored parameters are kept, so the next `Refresh`
  // fills them in again.
  Show(_textFormat);
}

void TextSetter::Show(std::string text) const {
  // Before `CustomAwake` the label may be missing and the text is lost, but parameters stored by
  // then are shown by its `Refresh`.
  if (_label) _label->SetText(std::move(text));
}

void TextSetter::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_translationTag, _textFormat));
  fields.SameObject(FIELDS(_label));
}

}  // namespace Brannick::Ui
