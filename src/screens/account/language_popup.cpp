#include <optional>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_type.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/language_codes.h"
#include "model/texts/client_strings.h"
#include "model/texts/language_manager.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "ui/toolkit/lists/rows.h"

namespace Brannick::Ui {
namespace {

using Data::DeviceLanguage;

// Lists the languages, each under its own name. The game switches to a chosen language at once, and
// only goes back if the player cancels.
class LanguagePopup : public PanelBehaviour {
 public:
  LanguagePopup() : PanelBehaviour(Brannick::PanelType::ChooseLanguage, {.IsFullScreen = false}) {}

  void ChooseLanguage(DeviceLanguage language) {
    if (Services().LanguageManager()->Language() == language) return;
    Services().LanguageManager()->SetLanguage(language);
    UpdateLanguages();
  }
  void CancelAndClose() {
    Services().LanguageManager()->SetLanguage(_prevLanguage.value_or(DeviceLanguage::English));
    Close();
  }

  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    fields(FIELDS(_languages));
    fields.Press("CancelAndClose", &LanguagePopup::CancelAndClose);
  }

 protected:
  void CustomOnEnable() override {
    PanelBehaviour::CustomOnEnable();
    _prevLanguage = Services().LanguageManager()->Language();
    UpdateLanguages();
  }

 private:
  void UpdateLanguages() {
    const DeviceLanguage current = Services().LanguageManager()->Language();
    const auto name =
        Services().DataRoot()->ClientStringsCache().GetOrDefault("T_SETTINGS_PANEL_LANGUAGE");
    _languages->Show(Data::kLanguageCodes, [this, current, name](Row& row, const auto& each) {
      const DeviceLanguage language = each.Language;
      row.Title((name ? name->Get(language) : std::nullopt)
                    .value_or(std::string(Base::EnumText(language))))
          .Choose(language == current)
          .OnTap([this, language] { ChooseLanguage(language); });
    });
  }

  Platform::Handle<Rows> _languages;

  // Set at run time, not by layouts.
  std::optional<DeviceLanguage> _prevLanguage;
};

const Platform::Registered<LanguagePopup> registered;

}  // namespace
}  // namespace Brannick::Ui
