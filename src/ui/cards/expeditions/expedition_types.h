/*
 * Declares the parts of a grid that shows one picture for each expedition. An `ExpeditionTypeSlot`
 * carries the picture's id, a grid slot receives it in `SetupItem`, and the icon setter shows it.
 */
#pragma once

#include <cstdint>

#include "app/contract/scene_object.h"
#include "model/levels/expeditions.h"
#include "platform/scene/handle.h"
#include "ui/toolkit/lists/grid_collection.h"

namespace Ostrel::Vantic {
class OstrelImage;
}

// The kinds of expeditions behind the portal, as a row of pictures.
namespace Brannick::Ui {

struct ExpeditionTypeSlot {
  // Copies just the id, so the item doesn't depend on the lifetime of the card slot.
  explicit ExpeditionTypeSlot(const Model::ExpeditionCardSlot& slot)
      : ExpeditionIconId(slot.IconId) {}
  uint64_t ExpeditionIconId;
};

class ExpeditionTypeIconSetter : public SceneObject {
 public:
  void Setup(uint64_t expeditionIconId) const;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Ostrel::Vantic::OstrelImage> _image;
};

class ExpeditionTypeGridCollectionSlot : public BasicGridCollectionSlot<ExpeditionTypeSlot> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  // The icon setter that draws this slot's picture; it has to be set by the layout.
  Platform::Handle<ExpeditionTypeIconSetter> _item;
};
using ExpeditionTypeGridCollection = ShortCollectionOf<ExpeditionTypeGridCollectionSlot>;

}  // namespace Brannick::Ui
