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

// Shows a text in the player's language, with parameters in its places "{0}", "{1}" and so on. It
// follows by itself when he chooses another language.
//
//   _title->SetText({hero.Name(), hero.Level()});
class TextSetter : public SceneObject {
 public:
  using Parameters = std::vector<Base::FormatArgument>;

  // Without a translation the format is shown. One of the functions below then shows it.
  void Setup(std::string translationTag, std::string textFormat);

  // Without a format the parameters stand side by side.
  void SetText(Parameters parameters);
  template <std::convertible_to<std::string_view> Text>
  void SetText(const Text& parameter) {
    SetOneParameter(std::string(std::string_view(parameter)));
  }
  void SetTextNoParams();

  const std::string& TranslationTag() const { return _translationTag; }
  const std::string& TextFormat() const { return _textFormat; }

  // In the language of the moment.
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

  // At run time.
  std::optional<Parameters> _parameters;
  size_t _place = 0;  // among the translated texts
};

}  // namespace Brannick::Ui
