/*
 * Fills a label and a picture from one expedition slot. Nothing here listens for changes, so
 * `Setup` must be called again when the slot's data changes.
 */
#include "ui/cards/expeditions/expedition_title.h"

#include "app/contract/service_locator.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/levels/expeditions.h"
#include "model/texts/localization.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "ui/toolkit/assets/show_file.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<ExpeditionTitle> registered;

}  // namespace

// This is const because it changes only the objects behind the handles, which the layout must have
// set.
void ExpeditionTitle::Setup(const Model::ExpeditionCardSlot& expedition) const {
  _title->SetText(
      Services().Localization()->Translate(expedition.TitleTranslated, expedition.Title));
  ShowFile(*_icon, expedition.IconId);
}

void ExpeditionTitle::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_title, _icon));
}

}  // namespace Brannick::Ui
