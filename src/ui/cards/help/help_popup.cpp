/*
 * Shows a translated help text in a popup, and lets a layout's button open that popup with the tag
 * set in its fields.
 */
#include "ui/cards/help/help_popup.h"

#include "app/contract/service_locator.h"
#include "base/text.h"
#include "model/texts/localization.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "services/log/glog.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<HelpPopup, HelpPopupOpener> registered;

}  // namespace

void HelpPopup::Setup(HelpPopupConfig& config) {
  const std::string& tag = config.TranslationTag;
  // Logs the error but still sets the label, so an empty tag gives an empty text and no
  // translation is looked up.
  if (tag.empty()) GLog::Error("HelpPopup need valid config type HelpPopupConfig");
  _helpLabel->SetText(tag.empty() ? "" : Services().Localization()->Translate(tag));
}

void HelpPopup::Describe(Platform::Fields& fields) {
  PanelOf::Describe(fields);
  fields(FIELDS(_helpLabel));
}

void HelpPopupOpener::OpenHelp() {
  // A tag of spaces alone counts as empty here, and no popup opens. Other tags are passed on
  // untrimmed.
  if (Base::Trim(_helpTag).empty()) {
    return GLog::Error("Translation tag for help popup is null, aborting", this);
  }
  Open(HelpPopupConfig{.TranslationTag = _helpTag});
}

void HelpPopupOpener::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_helpTag));
  fields.Press("OpenHelp", &HelpPopupOpener::OpenHelp);
}

}  // namespace Brannick::Ui
