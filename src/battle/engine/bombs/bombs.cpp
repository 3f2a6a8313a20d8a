#include "battle/engine/bombs/bombs.h"

#include <algorithm>
#include <cstdlib>

#include "base/sort.h"
#include "battle/engine/bombs/bombs_controller.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/goals.h"
#include "battle/engine/core/list_extensions.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/grid_controller.h"
#include "battle/engine/grid/items.h"

namespace Brannick::Core::Battle {

namespace {

using ElementColorExtensions::ColorToStringId;

template <typename Bomb>
constexpr ItemConstructor kConstructor[] = {ConstructorOf<Bomb>()};
template <typename Bomb>
constexpr ItemConstructor kColorConstructor[] = {ConstructorOf<Bomb, ElementColor>()};
template <typename Bomb>
constexpr ItemConstructor kBothConstructors[] = {ConstructorOf<Bomb>(),
                                                 ConstructorOf<Bomb, ElementColor>()};
constexpr ItemConstructor kSmallCrossBombConstructors[] = {ConstructorOf<SmallCrossBomb>(),
                                                           ConstructorOf<SmallCrossBomb, bool>()};

Point2Int Offset(const Slot& from, const Slot& to) {
  return {to.Position().X - from.Position().X, to.Position().Y - from.Position().Y};
}

// Used to compare lengths. Unlike a length, its square is always a whole number.
std::int64_t SquaredLength(Point2Int offset) {
  const std::int64_t x = offset.X;
  const std::int64_t y = offset.Y;
  return x * x + y * y;
}

// Returns the slots whose offset from the centre fulfils the condition, row by row.
template <typename Condition>
SlotsList SlotsAround(const Slot* center, Condition isWanted) {
  SlotsList slots;
  if (!center) return slots;
  for (Slot* const slot : center->Grid().GetAllSlots()) {
    if (isWanted(Offset(*center, *slot))) slots.push_back(slot);
  }
  return slots;
}

template <typename Condition>
SlotsList SortedSlotsAround(const Slot* center, Condition isWanted) {
  SlotsList slots = SlotsAround(center, isWanted);
  Base::StableSort(slots, [&](const Slot* a, const Slot* b) -> bool {
    return SquaredLength(Offset(*center, *a)) > SquaredLength(Offset(*center, *b));
  });
  return slots;
}

constexpr auto kAnywhere = [](Point2Int) { return true; };
constexpr auto kSameRow = [](Point2Int offset) { return offset.Y == 0 && offset.X != 0; };
constexpr auto kSameColumn = [](Point2Int offset) { return offset.X == 0 && offset.Y != 0; };

bool IsGoal(const Goal& goal, const ItemBase& item) {
  return (goal.IsItemGoal() && goal.IsGoalItemMatch(item)) ||
         (goal.IsTypeGoal() && goal.IsGoalTypeMatch(item.Class()));
}

template <typename Condition>
Slot* FindSlot(std::span<Slot* const> slots, Condition isWanted) {
  const auto found = std::ranges::find_if(slots, isWanted);
  return found == slots.end() ? nullptr : *found;
}

Slot* GetGoalsSlot(const IGameConfig& gameConfig, std::span<Slot* const> slots) {
  const IGameConfigGoals* const goals = gameConfig.AsGoals();
  if (!goals) return nullptr;
  for (const Goal* const goal : goals->Goals().GoalsList()) {
    if (goal->IsGoalReached()) continue;
    Slot* const found = FindSlot(slots, [&](const Slot* slot) {
      const ItemBase* const top = slot->GetTopItem();
      return top && IsGoal(*goal, *top);
    });
    if (found) return found;
  }
  return nullptr;
}

}  // namespace

constexpr ItemClass DiodeBomb::kClass{"DiodeBomb", "", BombBase::kClass, TagsOf(kTag)};
constexpr ItemClass HorizontalBomb::kClass{"HorizontalBomb", "HB", DiodeBomb::kClass, TagsOf(kTag),
                                           kBothConstructors<HorizontalBomb>};
constexpr ItemClass VerticalBomb::kClass{"VerticalBomb", "VB", DiodeBomb::kClass, TagsOf(kTag),
                                         kBothConstructors<VerticalBomb>};
constexpr ItemClass RadialBomb::kClass{"RadialBomb", "RB", BombBase::kClass, TagsOf(kTag),
                                       kConstructor<RadialBomb>};
constexpr ItemClass GiantBomb::kClass{"GiantBomb", "GB", RadialBomb::kClass, TagsOf(kTag),
                                      kConstructor<GiantBomb>};
constexpr ItemClass ColorBomb::kClass{"ColorBomb", "CB", BombBase::kClass, TagsOf(kTag),
                                      kColorConstructor<ColorBomb>};
constexpr ItemClass ColorCrossBomb::kClass{"ColorCrossBomb", "CCB", ColorBomb::kClass, TagsOf(kTag),
                                           kColorConstructor<ColorCrossBomb>};
constexpr ItemClass ColorRadialBomb::kClass{"ColorRadialBomb", "CRB", ColorCrossBomb::kClass,
                                            TagsOf(kTag), kColorConstructor<ColorRadialBomb>};
constexpr ItemClass CrossBomb::kClass{"CrossBomb", "CB", BombBase::kClass, TagsOf(kTag),
                                      kBothConstructors<CrossBomb>};
constexpr ItemClass BigCrossBomb::kClass{"BigCrossBomb", "BCB", CrossBomb::kClass, TagsOf(kTag),
                                         kBothConstructors<BigCrossBomb>};
constexpr ItemClass CrossBombWithoutCombination::kClass{
    "CrossBombWithoutCombination", "CBW", CrossBomb::kClass, TagsOf(kTag),
    kBothConstructors<CrossBombWithoutCombination>};
constexpr ItemClass SmallCrossBomb::kClass{"SmallCrossBomb", "SCB", BombBase::kClass, TagsOf(kTag),
                                           kSmallCrossBombConstructors};
constexpr ItemClass GiantColorBomb::kClass{"GiantColorBomb", "GCB", BombBase::kClass, TagsOf(kTag),
                                           kConstructor<GiantColorBomb>};

void BombBase::RemoveItem() {
  if (!Slots().empty()) _currentSlot = Slots().front();
  ItemBase::RemoveItem();
}

ItemList BombBase::GetItemsToDestroy(std::span<Slot* const> slots) const {
  ItemList items;
  for (const Slot* const slot : slots) {
    ItemBase* const top = slot->GetTopItem();
    if (top && !top->IsDestroyed() && CanDestroy(*top)) items.push_back(top);
  }
  return items;
}

Ref<DiodeBomb> NewRandomDiodeBomb(ElementColor color, IRandom& random) {
  if (random.RangeInt(0, 2) != 0) return New<VerticalBomb>(color);
  return New<HorizontalBomb>(color);
}

ImpulseType DiodeBomb::GetImpulseType() const {
  return ImpulseType::DiodeBombImpulse;
}

Ref<DiodeBomb> HorizontalBomb::GetRotatedBomb() const {
  return New<VerticalBomb>(Color());
}

SlotsList HorizontalBomb::GetAffectedSlots() const {
  return SortedSlotsAround(CurrentSlot(), kSameRow);
}

Ref<DiodeBomb> VerticalBomb::GetRotatedBomb() const {
  return New<HorizontalBomb>(Color());
}

SlotsList VerticalBomb::GetAffectedSlots() const {
  return SortedSlotsAround(CurrentSlot(), kSameColumn);
}

ImpulseType RadialBomb::GetImpulseType() const {
  return ImpulseType::ExplosionImpulse;
}

SlotsList RadialBomb::GetAffectedSlots() const {
  const std::int64_t radius = GetDestroyRadius();
  return SortedSlotsAround(CurrentSlot(), [radius](Point2Int offset) {
    return SquaredLength(offset) < radius * radius;
  });
}

ImpulseType GiantBomb::GetImpulseType() const {
  return ImpulseType::GiantBombImpulse;
}

bool ColorBomb::CanDestroy(const ItemBase& item) const {
  const std::span<const ElementColor> colors = item.GetBombReactionColors();
  return item.Is<IColorBombReaction>() && std::ranges::find(colors, _color) != colors.end();
}

ImpulseType ColorBomb::GetImpulseType() const {
  return ImpulseType::ExplosionImpulse;
}

SlotsList ColorBomb::GetAffectedSlots() const {
  return SortedSlotsAround(CurrentSlot(), kAnywhere);
}

std::string ColorBomb::GetItemStateAsString() const {
  return ItemBase::GetItemStateAsString() + std::string(ColorToStringId(_color));
}

std::string ColorBomb::ToString() const {
  return ItemBase::ToString() + " Color:" + Base::EnumText(_color);
}

Ref<BombBase> ColorCrossBomb::GetBombInstance(IRandom& random) const {
  return NewRandomDiodeBomb(Color(), random);
}

Ref<BombBase> ColorRadialBomb::GetBombInstance(IRandom&) const {
  return New<RadialBomb>();
}

std::string ColorRadialBomb::GetItemStateAsString() const {
  return ItemBase::GetItemStateAsString();
}

ImpulseType CrossBomb::GetImpulseType() const {
  return ImpulseType::DiodeBombImpulse;
}

// Returns first the slots of the row, from left to right, and then those of the column, beginning
// with the farthest.
SlotsList CrossBomb::GetAffectedSlots() const {
  SlotsList slots = SlotsAround(CurrentSlot(), kSameRow);
  const SlotsList column = SortedSlotsAround(CurrentSlot(), kSameColumn);
  slots.insert(slots.end(), column.begin(), column.end());
  return slots;
}

ImpulseType BigCrossBomb::GetImpulseType() const {
  return ImpulseType::BigCrossBombImpulse;
}

SlotsList BigCrossBomb::GetAffectedSlots() const {
  return SortedSlotsAround(CurrentSlot(), [](Point2Int offset) {
    return offset != Point2Int() && (std::abs(offset.X) <= 1 || std::abs(offset.Y) <= 1);
  });
}

ImpulseType SmallCrossBomb::GetImpulseType() const {
  return ImpulseType::None;
}

SlotsList SmallCrossBomb::GetAffectedSlots() const {
  SlotsList slots;
  if (!CurrentSlot()) return slots;
  for (Slot* const nearest : CurrentSlot()->Grid().GetNearestSlots(*CurrentSlot(), true))
    slots.push_back(nearest);
  if (!_spawnProjectile) return slots;
  if (Slot* const target = GetRandomSlot(slots)) slots.push_back(target);
  return slots;
}

Slot* SmallCrossBomb::GetRandomSlot(std::span<Slot* const> affectedSlots) const {
  constexpr std::int32_t kPercentOfBombs = 25;
  const BattleGrid& grid = CurrentSlot()->Grid();
  SlotsList slots(grid.GetAllSlots().begin(), grid.GetAllSlots().end());
  std::erase_if(slots, [&](const Slot* slot) {
    return slot == CurrentSlot() || std::ranges::find(affectedSlots, slot) != affectedSlots.end();
  });
  ListExtensions::ShuffleList(slots, grid.Random());

  const IGameConfig* const gameConfig = grid.GameConfig();
  if (gameConfig) {
    if (Slot* const goal = GetGoalsSlot(*gameConfig, slots)) return goal;
  }
  if (grid.Random().RangeInt(0, 100) < kPercentOfBombs) {
    Slot* const bomb = FindSlot(slots, [](const Slot* slot) { return slot->Has<BombBase>(); });
    if (bomb) return bomb;
  }

  const auto hasFreeTile = [](const Slot* slot) {
    const ItemBase* const top = slot->GetTopItem();
    return top && top->Is<ColorItem>();
  };
  // The projectile prefers a tile that wouldn't create a bomb if the player matched it.
  if (gameConfig) {
    IBombsControllerConfig& bombs = gameConfig->GridController().BombsController().Config();
    Slot* const plain = FindSlot(slots, [&](const Slot* slot) {
      return hasFreeTile(slot) &&
             bombs.GetIcon(*slot->GetItem<ColorItem>()) == BombIconType::NoBomb;
    });
    if (plain) return plain;
  }
  if (Slot* const tile = FindSlot(slots, hasFreeTile)) return tile;
  return slots.empty() ? nullptr : slots.front();
}

ImpulseType GiantColorBomb::GetImpulseType() const {
  return ImpulseType::ExplosionImpulse;
}

SlotsList GiantColorBomb::GetAffectedSlots() const {
  return SortedSlotsAround(CurrentSlot(), kAnywhere);
}

}  // namespace Brannick::Core::Battle
