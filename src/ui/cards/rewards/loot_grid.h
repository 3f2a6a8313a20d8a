#pragma once

#include "model/items/loots.h"
#include "platform/scene/handle.h"
#include "ui/toolkit/lists/grid_collection.h"

namespace Ostrel::Vantic {
class OstrelImage;
}

namespace Brannick::Ui {

// Shows the picture of a source of rewards.
class LootSlotGridCollectionSlot : public BasicGridCollectionSlot<Model::StaticLoot> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& loot) override;

 private:
  Platform::Handle<Ostrel::Vantic::OstrelImage> _lootImage;
};
using LootGridCollection = CollectionOf<LootSlotGridCollectionSlot>;

}  // namespace Brannick::Ui
