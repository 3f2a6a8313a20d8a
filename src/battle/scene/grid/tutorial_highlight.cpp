/*
 * Raises objects of the board to the tutorial's sorting layer and later puts them back.
 * `HighlightItems` clears the last highlight, finds the slots to show, and lifts each slot and its
 * item by giving them canvases. `_lifted` remembers these objects, so that `DisableHighlight` can
 * take the canvases and ray casters away again.
 */
#include "battle/scene/grid/tutorial_highlight.h"

#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/items.h"
#include "battle/engine/grid/slot.h"
#include "battle/scene/grid/vantic_grid.h"
#include "battle/scene/items/vantic_item.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/ray_casts.h"

namespace Brannick::BattleScene {
namespace {

// The sorting order of highlighted objects. It is above the tutorial's input blocker, but below the
// tutorial's texts and the object at which its hand points.
constexpr int kOrder = 6500;

}  // namespace

void VanticBattleTutorialHighlight::HighlightItems(Battle::Point2Int point) {
  DisableHighlight();
  const Battle::BattleGrid& grid = _vanticGrid.Grid();
  Battle::Slot* const slot = grid.GetSlot(point);
  const Battle::ItemBase* const mainItem =
      slot ? slot->GetItem(Battle::GridLayers::Items) : nullptr;
  // If the point is outside the grid or has no item in this layer, nothing is highlighted, not
  // even the previous item.
  if (!mainItem) return;
  Battle::SlotsList slots;
  if (mainItem->Is<Battle::ColorItem>()) {
    grid.GetMatchedItems<Battle::ColorItem>(slots, *slot, *mainItem, true,
                                            &Battle::BattleGrid::IsColorItemMatched);
  }
  // An item that isn't a tile, or a tile for which the search finds nothing, is highlighted alone.
  if (slots.empty()) slots.push_back(slot);
  for (const Battle::Slot* const each : slots) {
    // Only the slot gets a ray caster, because `VanticSlot` is what handles the taps.
    if (auto* const place = _vanticGrid.GetVanticSlot(each->Position())) {
      Lift(place->Object(), true);
    }
    auto* const view = _vanticGrid.GetVanticItem(each->GetItem(Battle::GridLayers::Items));
    if (!view) continue;
    Lift(view->Object(), false);
    view->SetHighlight(true);
  }
}

void VanticBattleTutorialHighlight::Lift(Platform::GameObject& object, bool isTouched) {
  auto& canvas = object.GetOrAdd<Platform::Canvas>();
  canvas.SetOverridesSorting(true);
  canvas.SetSortingLayerName("Tutorial");
  canvas.SetSortingOrder(kOrder);
  if (isTouched) object.GetOrAdd<Platform::RayCaster>();
  _lifted.emplace_back(&object);
}

void VanticBattleTutorialHighlight::DisableHighlight() {
  // Empties the list first, so a second call does nothing. Some objects may have been destroyed
  // since they were lifted.
  for (const auto& object : std::exchange(_lifted, {})) {
    if (!object) continue;
    if (auto* const view = object->Get<VanticItemBase>()) view->SetHighlight(false);
    if (auto* const rayCaster = object->Get<Platform::RayCaster>()) Platform::Destroy(rayCaster);
    if (auto* const canvas = object->Get<Platform::Canvas>()) {
      canvas->SetOverridesSorting(false);
      Platform::Destroy(canvas);
    }
  }
}

}  // namespace Brannick::BattleScene
