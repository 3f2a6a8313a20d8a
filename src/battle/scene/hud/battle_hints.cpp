#include "battle/scene/hud/battle_hints.h"

#include <algorithm>
#include <array>

#include "app/contract/service_locator.h"
#include "app/contract/tutorials.h"
#include "battle/engine/bombs/bombs.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/slot.h"
#include "battle/scene/grid/vantic_grid.h"
#include "battle/scene/items/vantic_item.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Brannick::BattleScene {
namespace {

const Platform::Registered<VanticBattleHints> registered;

// The best one first.
constexpr std::array ItemTypesPriorities{
    &Battle::ColorBomb::kClass,      &Battle::CrossBomb::kClass,
    &Battle::RadialBomb::kClass,     &Battle::SmallCrossBomb::kClass,
    &Battle::HorizontalBomb::kClass, &Battle::VerticalBomb::kClass};

// Not one of the battle's own draws: hints never change its course.
template <class List>
const auto& AnyOf(const List& list) {
  const auto count = static_cast<int32_t>(list.size());
  return list[static_cast<size_t>(Platform::Host::Current().Random().Range(0, count))];
}

}  // namespace

void VanticBattleHints::Init(BattleScene::VanticGameController& controller) {
  _controller = &controller;
  _isAutoBattle = false;
  _isPlayerTurn = false;
  Restart();
}

void VanticBattleHints::ReturnToPool() {
  _coroutine.Stop();
  _highlightedItems.clear();
  _controller = nullptr;
}

void VanticBattleHints::OnPlayerTurn() {
  _isPlayerTurn = true;
  if (!_isAutoBattle) Restart();
}

void VanticBattleHints::OnAutoBattleChanged(bool isOn) {
  _isAutoBattle = isOn;
  if (isOn) {
    Stop();
  } else if (_isPlayerTurn) {
    Restart();
  }
}

void VanticBattleHints::Restart() {
  const auto* const tutorials = Services().TutorialManager();
  if (tutorials && tutorials->IsAnyTutorialActive() && !tutorials->ShowBattleHints()) return;
  Stop();
  _coroutine = StartRoutine(ShowHint());
}

void VanticBattleHints::Stop() {
  _coroutine.Stop();
  for (const auto& item : std::exchange(_highlightedItems, {}))
    if (item) item->SetHighlight(false);
}

Platform::Routine VanticBattleHints::ShowHint() {
  co_await Platform::WaitSeconds(_timeToWait);
  Items items = FindBomb();
  if (items.empty()) items = FindGroup();
  for (VanticItemBase* const item : items) {
    if (!item) continue;
    item->SetHighlight(true);
    _highlightedItems.emplace_back(item);
  }
}

VanticBattleHints::Items VanticBattleHints::FindBomb() const {
  std::array<std::vector<const Battle::IItem*>, ItemTypesPriorities.size()> found;
  const VanticGrid& grid = _controller->VanticGrid();
  for (const Battle::ISlot* const slot : grid.Grid().GetAllSlots()) {
    const auto* const item = slot->GetItem(Battle::GridLayers::Items);
    if (!item || slot->Has<Battle::IBlockClick>()) continue;
    const auto* const type = std::ranges::find_if(
        ItemTypesPriorities, [&](const auto* each) { return item->Class().Is(*each); });
    if (type != ItemTypesPriorities.end()) {
      found.at(static_cast<size_t>(type - ItemTypesPriorities.begin())).push_back(item);
    }
  }
  const auto best = std::ranges::find_if_not(found, &std::vector<const Battle::IItem*>::empty);
  if (best == found.end()) return {};
  return {grid.GetVanticItem(AnyOf(*best))};
}

VanticBattleHints::Items VanticBattleHints::FindGroup() const {
  const VanticGrid& grid = _controller->VanticGrid();
  const auto groups = grid.Grid().GetColorMatches();
  size_t largest = 0;
  for (const auto& group : groups)
    largest = std::max<size_t>(largest, group.size());
  std::vector<const Battle::SlotsList*> best;
  for (const auto& group : groups)
    if (group.size() == largest) best.push_back(&group);
  Items items;
  if (largest == 0) return items;
  for (const Battle::ISlot* const slot : *AnyOf(best)) {
    if (slot->Has<Battle::IBlockClick>()) continue;
    items.push_back(grid.GetVanticItem(slot->GetItem(Battle::GridLayers::Items)));
  }
  return items;
}

void VanticBattleHints::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_timeToWait));
}

}  // namespace Brannick::BattleScene
