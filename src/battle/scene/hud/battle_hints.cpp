/*
 * Highlights a possible move when the player has been idle for a while. Restart begins a routine
 * that waits, looks for a bomb and then for a colour group, and lights up what it finds. Stop ends
 * the wait and turns the highlight off, so whatever cancels a hint goes through it. The turn and
 * auto battle callbacks decide which of the two runs.
 */
#include <algorithm>
#include <array>
#include <utility>
#include <vector>

#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "app/contract/tutorials.h"
#include "battle/engine/bombs/bombs.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/slot.h"
#include "battle/scene/grid/vantic_grid.h"
#include "battle/scene/items/vantic_item.h"
#include "battle/scene/screen/battle_part.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"

namespace Brannick::BattleScene {
namespace {

// If the player waits for some seconds, highlights a possible move: a bomb, or else one of the
// largest groups.
class VanticBattleHints : public SceneObject, public IBattlePart {
 public:
  void Init(BattleScene::VanticGameController& controller) override;
  void ReturnToPool() override;
  void OnPlayerAction() override { Stop(); }
  void OnPlayerTurn() override;
  void OnAutoBattleChanged(bool isOn) override;
  void Restart();
  void Stop();
  void Describe(Platform::Fields& fields) override;

 private:
  using Items = std::vector<VanticItemBase*>;
  Platform::Routine ShowHint();
  Items FindBomb() const;
  Items FindGroup() const;

  // In seconds, and adjustable by layouts.
  float _timeToWait = 5;

  // Set at run time, not by layouts.
  BattleScene::VanticGameController* _controller = nullptr;
  Platform::RoutineHandle _coroutine;
  // Handles rather than plain pointers, because an item may disappear from the grid while it is
  // highlighted. Stop skips those that are gone.
  std::vector<Platform::Handle<VanticItemBase>> _highlightedItems;
  bool _isAutoBattle = false;
  // Set by OnPlayerTurn and cleared by Init.
  bool _isPlayerTurn = false;
};

const Platform::Registered<VanticBattleHints> registered;

// Bomb classes, the best one first.
constexpr std::array ItemTypesPriorities{
    &Battle::ColorBomb::kClass,      &Battle::CrossBomb::kClass,
    &Battle::RadialBomb::kClass,     &Battle::SmallCrossBomb::kClass,
    &Battle::HorizontalBomb::kClass, &Battle::VerticalBomb::kClass};

// Returns a random element. Doesn't use the random numbers of the battle, because hints must not
// change its course.
template <class List>
const auto& AnyOf(const List& list) {
  // The list must not be empty, which both callers check first. The upper bound of the range is
  // exclusive, so a list of 3 gives an index from 0 to 2.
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
  // ShowHint uses _controller after its wait, so it must stop before the pointer is cleared.
  _coroutine.Stop();
  _highlightedItems.clear();
  _controller = nullptr;
}

void VanticBattleHints::OnPlayerTurn() {
  _isPlayerTurn = true;
  // During auto battle the turn is only noted, and OnAutoBattleChanged starts the wait once auto
  // battle is switched off.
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
  // An active tutorial can suppress hints. Without a tutorial manager they are allowed.
  if (tutorials && tutorials->IsAnyTutorialActive() && !tutorials->ShowBattleHints()) return;
  // Ensures that at most one wait and one set of highlighted items exist at a time.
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
  // The search follows the wait, so it sees the grid as it is when the hint appears. The highlight
  // has no time limit and lasts until Stop.
  Items items = FindBomb();
  if (items.empty()) items = FindGroup();
  for (VanticItemBase* const item : items) {
    if (!item) continue;
    item->SetHighlight(true);
    _highlightedItems.emplace_back(item);
  }
}

VanticBattleHints::Items VanticBattleHints::FindBomb() const {
  // Runs parallel to ItemTypesPriorities: the list at index 2 holds the bombs of the class at
  // index 2.
  std::array<std::vector<const Battle::ItemBase*>, ItemTypesPriorities.size()> found;
  const VanticGrid& grid = _controller->VanticGrid();
  for (const Battle::Slot* const slot : grid.Grid().GetAllSlots()) {
    const auto* const item = slot->GetItem(Battle::GridLayers::Items);
    if (!item || slot->Has<Battle::IBlockClick>()) continue;
    const auto* const type = std::ranges::find_if(
        ItemTypesPriorities, [&](const auto* each) { return item->Class().Is(*each); });
    if (type != ItemTypesPriorities.end()) {
      found.at(static_cast<size_t>(type - ItemTypesPriorities.begin())).push_back(item);
    }
  }
  // The first list that isn't empty has the best class. With two radial bombs and one vertical
  // bomb, the list at index 2 wins, and one of the two radial bombs is picked at random.
  const auto best = std::ranges::find_if_not(found, &std::vector<const Battle::ItemBase*>::empty);
  if (best == found.end()) return {};
  return {grid.GetVanticItem(AnyOf(*best))};
}

VanticBattleHints::Items VanticBattleHints::FindGroup() const {
  const VanticGrid& grid = _controller->VanticGrid();
  // The pointers in `best` point into this list, so it must outlive them.
  const auto groups = grid.Grid().GetColorMatches();
  size_t largest = 0;
  for (const auto& group : groups)
    largest = std::max<size_t>(largest, group.size());
  std::vector<const Battle::SlotsList*> best;
  // Collects all groups that share the largest size. With sizes 3, 5 and 5, one of the two groups
  // of 5 is picked at random.
  for (const auto& group : groups)
    if (group.size() == largest) best.push_back(&group);
  if (best.empty()) return {};
  Items items;
  for (const Battle::Slot* const slot : *AnyOf(best)) {
    // Blocked slots count towards the size of a group but are not highlighted, so the result can
    // be smaller than the group, or empty.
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
