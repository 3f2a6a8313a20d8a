/*
 * Shows a row of expedition pictures: the grid hands each slot an item, and the slot passes the
 * item's picture id on to its icon setter, which loads the file.
 */
#include "ui/cards/expeditions/expedition_types.h"

#include "app/contract/service_locator.h"
#include "framework/core/engine/ostrel_image.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "ui/toolkit/assets/show_file.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<ExpeditionTypeIconSetter, ExpeditionTypeGridCollectionSlot> registered;
// The collection is an alias of a template, so it is registered under an explicit name.
const Platform::Registered<ExpeditionTypeGridCollection> types("ExpeditionTypeGridCollection");

}  // namespace

void ExpeditionTypeIconSetter::Setup(uint64_t expeditionIconId) const {
  ShowFile(*_image, expeditionIconId);
}

void ExpeditionTypeIconSetter::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_image));
}

void ExpeditionTypeGridCollectionSlot::SetupItem(const ConfigPointer&, const ItemPointer& item) {
  // Without an item, the slot keeps its earlier picture.
  if (item) _item->Setup(item->ExpeditionIconId);
}

void ExpeditionTypeGridCollectionSlot::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields(FIELDS(_item));
}

}  // namespace Brannick::Ui
