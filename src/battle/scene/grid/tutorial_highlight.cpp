#include "battle/scene/grid/tutorial_highlight.h"

#include <algorithm>
#include <utility>

#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/items.h"
#include "battle/engine/grid/slot.h"
#include "battle/scene/enemies/enemies_heroes.h"
#include "battle/scene/enemies/enemy_hero.h"
#include "battle/scene/grid/aim_arrow.h"
#include "battle/scene/grid/vantic_grid.h"
#include "battle/scene/items/vantic_item.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/ray_casts.h"

namespace Brannick::BattleScene {
namespace {

// Above the tutorial's blocker, below its texts and what the hand points at.
constexpr int kOrder = 6500;

}  // namespace

void VanticBattleTutorialHighlight::HighlightItems(Battle::Point2Int point) {
  DisableHighlight();
  const Battle::BattleGrid& grid = _vanticGrid.Grid();
  Battle::Slot* const slot = grid.GetSlot(point);
  const Battle::ItemBase* const mainItem =
      slot ? slot->GetItem(Battle::GridLayers::Items) : nullptr;
  if (!mainItem) return;
  Battle::SlotsList slots;
  if (mainItem->Is<Battle::ColorItem>()) {
    grid.GetMatchedItems<Battle::ColorItem>(slots, *slot, *mainItem, true,
                                            &Battle::BattleGrid::IsColorItemMatched);
  }
  if (slots.empty()) slots.push_back(slot);
  if (mainItem->Is<Battle::ColorItem>() && !std::exchange(_hasAimed, true)) {
    // From above the group, whose signs stay free.
    for (const Battle::Slot* const each : slots)
      if (each->Position().X == point.X) point.Y = std::min(point.Y, each->Position().Y);
    ShowAim(point);
  }
  for (const Battle::Slot* const each : slots) {
    if (auto* const place = _vanticGrid.GetVanticSlot(each->Position())) {
      Lift(place->Object(), true);
    }
    auto* const view = _vanticGrid.GetVanticItem(each->GetItem(Battle::GridLayers::Items));
    if (!view) continue;
    Lift(view->Object(), false);
    view->SetHighlight(true);
  }
}

void VanticBattleTutorialHighlight::ShowAim(Battle::Point2Int point) {
  auto* const enemy = _vanticGrid.VanticGameController().VanticEnemiesHeroes().FindAbove(point.X);
  if (!enemy) return;
  Platform::GameObject& container = _vanticGrid.EffectsContainer();
  const Platform::Vector2 tile = _vanticGrid.PlaceOf(point);
  const float start = tile.Y + VanticGrid::kSlotSize / 2;
  _aim = &Platform::GameObject::Create("Aim", &container);
  _aim->Transform().SetLocalPosition({tile.X, start, 0});
  _aim->Add<AimArrow>().SetLength(container.Transform().ToLocal(enemy->Transform().Position()).Y -
                                  start);
  Lift(enemy->Object(), false);
  Lift(*_aim, false);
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
  if (_aim) Platform::Destroy(_aim.Get());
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
