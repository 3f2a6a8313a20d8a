#pragma once

#include <string>

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_type.h"

namespace Platform {
class Label;
}

namespace Brannick::Ui {

// Opens the help popup with a text that explains a screen.
struct HelpPopupConfig {
  static constexpr auto Screen = PanelType::HelpPopup;
  std::string TranslationTag;
};

class HelpPopup final : public PanelOf<HelpPopupConfig> {
 public:
  HelpPopup() : PanelOf({.IsFullScreen = false}) {}
  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup(HelpPopupConfig& config) override;

 private:
  Platform::Handle<Platform::Label> _helpLabel;
};

// A button with a question mark. Any layout may have one:
//
//   object "Help" { RectTransform { ... } HelpPopupOpener { _helpTag: "I_HELP_ARENA" } }
class HelpPopupOpener final : public SceneObject {
 public:
  void OpenHelp();
  void Describe(Platform::Fields& fields) override;

 private:
  std::string _helpTag;
};

}  // namespace Brannick::Ui
