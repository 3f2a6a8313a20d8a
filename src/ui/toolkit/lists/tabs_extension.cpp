#include "ui/toolkit/lists/tabs_extension.h"

#include "platform/fields/class_info.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<TabButtonSlotGridCollectionSlot> registeredSlot;
const Platform::Registered<TabButtonSlotGridCollection> registered("TabButtonSlotGridCollection");

}  // namespace

void TabButtonSlotGridCollectionSlot::SetupItem(const ConfigPointer&, const ItemPointer& item) {
  _button->SetIndex(item->Index);
}

void TabButtonSlotGridCollectionSlot::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields.SameObject(FIELDS(_button));
}

}  // namespace Brannick::Ui
