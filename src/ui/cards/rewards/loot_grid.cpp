#include "ui/cards/rewards/loot_grid.h"

#include "app/contract/service_locator.h"
#include "framework/core/engine/ostrel_image.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "ui/toolkit/assets/show_file.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<LootSlotGridCollectionSlot> registered;
const Platform::Registered<LootGridCollection> loots("LootGridCollection");

}  // namespace

void LootSlotGridCollectionSlot::SetupItem(const ConfigPointer&, const ItemPointer& loot) {
  _lootImage->Object().SetActive(true);
  if (loot) ShowFile(*_lootImage, loot->GraphicFileId());
}

void LootSlotGridCollectionSlot::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields(FIELDS(_lootImage));
}

}  // namespace Brannick::Ui
