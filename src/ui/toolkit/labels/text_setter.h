#pragma once

#include <concepts>
#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "app/contract/scene_object.h"
#include "base/format.h"
#include "platform/scene/handle.h"

namespace Platform {
class Label;
}

namespace Brannick::Ui {

// Shows a text in the player's language, with parameters in place of "{0}", "{1}" and so on. The
// text is updated when the player chooses another language.
//
//   _title->SetText({hero.Name(), hero.Level()});
class TextSetter : public SceneObject {
 public:
  using Parameters = std::vector<Base::FormatArgument>;

  // `textFormat` is used if there is no translation. Call one of the functions below to show the
  // text.
  void Setup(std::string translationTag, std::string textFormat);

  // Without a format, the text consists of the parameters, separated by spaces.
  void SetText(Parameters parameters);
  template <std::convertible_to<std::string_view> Text>
  void SetText(const Text& parameter) {
    SetOneParameter(std::string(std::string_view(parameter)));
  }
  void SetTextNoParams();

  const std::string& TranslationTag() const { return _translationTag; }
  const std::string& TextFormat() const { return _textFormat; }

  // Shows the text in the current language.
  void Refresh();

  void OnDestroyed() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  friend class TranslatedTexts;

  void SetOneParameter(std::string parameter);
  void Translate();
  void Show(std::string text) const;
  std::string Fill(const Parameters& parameters) const;

  std::string _translationTag;
  std::string _textFormat;
  Platform::Handle<Platform::Label> _label;

  // Set at run time, not by layouts.
  std::optional<Parameters> _parameters;
  size_t _index = 0;  // index in `TranslatedTexts`
};

}  // namespace Brannick::Ui
