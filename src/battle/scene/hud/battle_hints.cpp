#include <algorithm>
#include <array>
#include <compare>
#include <utility>
#include <vector>

#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "app/contract/tutorials.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/engine/bombs/bombs.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/goals.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/items.h"
#include "battle/engine/grid/slot.h"
#include "battle/scene/enemies/enemies_heroes.h"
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

// Points out a good move when the player waits for long: tiles that the battle's goals want, a bomb
// that reaches somebody, or else one of the groups that do most for him.
class VanticBattleHints : public SceneObject, public IBattlePart {
 public:
  void Init(BattleScene::VanticGameController& controller) override;
  void ReturnToPool() override;
  void OnPlayerAction() override { Stop(); }
  void OnChoosingTarget(bool isChoosing) override;
  void OnPlayerTurn() override;
  void OnAutoBattleChanged(bool isOn) override;
  void Restart();
  void Stop();
  void Describe(Platform::Fields& fields) override;

 private:
  using Items = std::vector<VanticItemBase*>;
  // What counts first stands first.
  struct Worth {
    bool IsCollected = false;  // the battle's goals want these tiles
    bool HasHero = false;      // without one alive they hardly hurt
    bool AlwaysHits = false;   // wherever the group is tapped
    size_t Size = 0;
    auto operator<=>(const Worth&) const = default;
  };

  Platform::Routine ShowHint();
  Items FindBomb() const;
  std::pair<Items, Worth> FindGroup() const;
  bool IsAnybodyAbove(const Battle::ItemBase& bomb) const;
  Worth WorthOf(const Battle::SlotsList& group) const;

  float _timeToWait = 5;

  // At run time.
  BattleScene::VanticGameController* _controller = nullptr;
  Platform::RoutineHandle _coroutine;
  std::vector<Platform::Handle<VanticItemBase>> _highlightedItems;
  bool _isAutoBattle = false;
  bool _isPlayerTurn = false;
};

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

// Its frame would look like one of those that he may choose.
void VanticBattleHints::OnChoosingTarget(bool isChoosing) {
  if (isChoosing) {
    Stop();
  } else {
    Restart();
  }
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
  auto [items, worth] = FindGroup();
  // A bomb may leave lying what the goals want.
  const Items bomb = worth.IsCollected ? Items() : FindBomb();
  if (!bomb.empty()) items = bomb;
  for (VanticItemBase* const item : items) {
    if (!item) continue;
    item->SetHighlight(true);
    _highlightedItems.emplace_back(item);
  }
}

VanticBattleHints::Items VanticBattleHints::FindBomb() const {
  std::array<std::vector<const Battle::ItemBase*>, ItemTypesPriorities.size()> found;
  const VanticGrid& grid = _controller->VanticGrid();
  for (const Battle::Slot* const slot : grid.Grid().GetAllSlots()) {
    const auto* const item = slot->GetItem(Battle::GridLayers::Items);
    if (!item || slot->Has<Battle::IBlockClick>() || !IsAnybodyAbove(*item)) continue;
    const auto* const type = std::ranges::find_if(
        ItemTypesPriorities, [&](const auto* each) { return item->Class().Is(*each); });
    if (type != ItemTypesPriorities.end()) {
      found.at(static_cast<size_t>(type - ItemTypesPriorities.begin())).push_back(item);
    }
  }
  const auto best = std::ranges::find_if_not(found, &std::vector<const Battle::ItemBase*>::empty);
  if (best == found.end()) return {};
  return {grid.GetVanticItem(AnyOf(*best))};
}

std::pair<VanticBattleHints::Items, VanticBattleHints::Worth> VanticBattleHints::FindGroup() const {
  const VanticGrid& grid = _controller->VanticGrid();
  const auto groups = grid.Grid().GetColorMatches();
  Worth highest;
  std::vector<const Battle::SlotsList*> best;
  for (const auto& group : groups) {
    const Worth worth = WorthOf(group);
    if (worth > highest) best.clear();
    highest = std::max(highest, worth);
    if (worth == highest) best.push_back(&group);
  }
  Items items;
  if (best.empty()) return {};
  for (const Battle::Slot* const slot : *AnyOf(best)) {
    if (slot->Has<Battle::IBlockClick>()) continue;
    items.push_back(grid.GetVanticItem(slot->GetItem(Battle::GridLayers::Items)));
  }
  return {items, highest};
}

// The blasts of all others reach a whole row or the whole board.
bool VanticBattleHints::IsAnybodyAbove(const Battle::ItemBase& bomb) const {
  const int32_t column = bomb.Slots().front()->Position().X;
  int32_t reach = _controller->VanticGrid().Grid().Size().X;
  if (bomb.Is<Battle::VerticalBomb>()) reach = 0;
  if (bomb.Is<Battle::RadialBomb>() || bomb.Is<Battle::SmallCrossBomb>()) reach = 1;
  for (int32_t each = column - reach; each <= column + reach; ++each) {
    if (_controller->VanticEnemiesHeroes().FindAbove(each)) return true;
  }
  return false;
}

VanticBattleHints::Worth VanticBattleHints::WorthOf(const Battle::SlotsList& group) const {
  Battle::IGameConfig& battle = _controller->GameConfig();
  const auto& tile = *group.front()->GetItem<Battle::ColorItem>();
  const auto* const collecting = battle.AsGoals();
  return {.IsCollected = collecting && std::ranges::any_of(collecting->Goals().GoalsList(),
                                                           [&](const Battle::Goal* goal) {
                                                             return goal->IsItemGoal() &&
                                                                    !goal->IsGoalReached() &&
                                                                    goal->IsGoalItemMatch(tile);
                                                           }),
          .HasHero = std::ranges::any_of(
              battle.BattlePlayerHeroes().GetAliveHeroes(),
              [&](const Battle::IBattleHero* hero) { return hero->HeroColor() == tile.Color(); }),
          .AlwaysHits = std::ranges::all_of(group,
                                            [&](const Battle::Slot* slot) {
                                              return _controller->VanticEnemiesHeroes().FindAbove(
                                                         slot->Position().X) != nullptr;
                                            }),
          .Size = group.size()};
}

void VanticBattleHints::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_timeToWait));
}

}  // namespace Brannick::BattleScene
