/*
 * Turns the objects that a move refers to into indexes, so that a move can be stored without
 * pointers. The constructors of the moves look up each object in the list passed along with it, so
 * an index only has meaning for a list in the same order. The recorder appends finished moves and
 * then notifies its listeners.
 */
#include "battle/engine/controllers/battle_moves.h"

#include <algorithm>
#include <cstddef>
#include <utility>

#include "base/json.h"
#include "battle/combat/heroes/hero.h"
#include "battle/engine/controllers/consumables.h"
#include "battle/engine/grid/slot.h"

namespace Brannick::Core::Battle {

namespace {

// Gives the position of the first match. With three objects, a match on the last one returns 2.
template <typename Objects, typename IsSought>
std::int32_t IndexOf(const Objects& objects, IsSought isSought) {
  const auto found = std::ranges::find_if(objects, isSought);
  return found == objects.end() ? -1 : static_cast<std::int32_t>(found - objects.begin());
}

}  // namespace

void WriteJson(Base::JsonWriter& writer, const Point2Int& position) {
  writer.BeginObject();
  writer.Member("X", position.X);
  writer.Member("Y", position.Y);
  writer.EndObject();
}

// A missing member leaves its coordinate as it was. Reading only X = 3 into (0, 5) gives (3, 5).
void ReadJson(const Base::JsonValue& value, Point2Int& position) {
  if (const auto x = value.Find("X")) x->ReadTo(position.X);
  if (const auto y = value.Find("Y")) y->ReadTo(position.Y);
}

std::int32_t ReplayHelperClass::GetPlayerIndex(const IBattleHero* hero, HeroSpan playerHeroes) {
  return IndexOf(playerHeroes, [&](const IBattleHero* each) { return each == hero; });
}

std::int32_t ReplayHelperClass::GetEnemyIndex(const IBattleHero* hero, EnemySpan enemiesInWave) {
  return IndexOf(enemiesInWave, [&](const IBattleHero* each) { return each == hero; });
}

std::int32_t ReplayHelperClass::GetSlotIndex(const Slot* slot, std::span<Slot* const> slots) {
  return IndexOf(slots, [&](const Slot* each) { return each == slot; });
}

SkillUse::SkillUse(const IBattleHero* playerHero, HeroSpan playerHeroes,
                   const IBattleHero* enemyHero, EnemySpan enemiesInWave)
    : PlayerIndex(ReplayHelperClass::GetPlayerIndex(playerHero, playerHeroes)),
      EnemyIndex(ReplayHelperClass::GetEnemyIndex(enemyHero, enemiesInWave)) {}

ConsumableUse::ConsumableUse(const BattleConsumableItem* item,
                             std::span<BattleConsumableInfo* const> infos,
                             const SkillTargetsList& targets, HeroSpan playerHeroes,
                             EnemySpan enemiesInWave, std::span<Slot* const> slots)
    : ConsumableIndex(IndexOf(infos, [&](const auto* info) { return &info->Item() == item; })) {
  // A target that isn't a slot has to be a hero, because the result of AsHero is used without a
  // check. The type is stored with the index, since index 0 exists in the slots, the enemies and
  // the player's heroes alike.
  const auto record = [&](ISkillTarget& target) -> Target {
    if (const Slot* const slot = target.AsSlot()) {
      return {TargetType::Slot, ReplayHelperClass::GetSlotIndex(slot, slots)};
    }
    IBattleHero* const hero = target.AsHero();
    if (hero->AsEnemy()) {
      return {TargetType::EnemyHero, ReplayHelperClass::GetEnemyIndex(hero, enemiesInWave)};
    }
    return {TargetType::PlayerHero, ReplayHelperClass::GetPlayerIndex(hero, playerHeroes)};
  };
  for (const List<TargetsDTO>& chain : targets) {
    std::vector<Targets>& recordedChain = TargetsList.emplace_back();
    for (const TargetsDTO& chosen : chain) {
      // An entry is added even if it ends up without targets, so the recorded lists keep the same
      // nesting and order as the chosen ones.
      Targets& recorded = recordedChain.emplace_back();
      recorded.MaxTargets = chosen.MaxTargets;
      for (ISkillTarget* const target : chosen.Targets) {
        // Null targets are left out, so {a, null, b} is recorded as two targets.
        if (target) recorded.TargetsList.push_back(record(*target));
      }
    }
  }
}

void BattleMovesRecorder::AddMove(IBattleMove move) {
  // The move is stored first, so listeners already find it in BattleMovesDTO.
  _battleMovesDTO.Moves.push_back(std::move(move));
  // The size is read again on each pass, so a listener that is added during the loop is also
  // called for this move.
  for (std::size_t i = 0; i < _onAddMove.size(); ++i)
    _onAddMove[i]();
}

void BattleMovesRecorder::OnMoveAction(Base::Callback<void()> listener) {
  _onAddMove.push_back(std::move(listener));
}

}  // namespace Brannick::Core::Battle
