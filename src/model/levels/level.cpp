/*
 * Answers questions about one level: its loot, its enemies, the player's progress and the rewards
 * he is sure to get. The loot chances are summed up when the row is updated, and the rest is
 * worked out on each call from the row, the other caches and the player's records. Guaranteed
 * rewards come from different columns for towers and for other levels, and the check for heroes
 * builds on them.
 */
#include "model/levels/level.h"

#include <algorithm>

#include "base/format.h"
#include "data/tables/building.h"
#include "model/heroes/enemies_templates.h"
#include "model/items/item_template.h"
#include "model/items/loots.h"
#include "model/levels/level_tiers.h"
#include "model/player/current_player.h"
#include "model/player/player_records.h"
#include "model/records/missing_rows.h"
#include "services/log/glog.h"

namespace Brannick::Model {
namespace {

using Tables::LevelType;

// Towers take their guaranteed rewards from the tower columns, and other levels from the
// expedition columns.
bool IsTower(LevelType type) {
  return type == LevelType::Tower || type == LevelType::GhostTower;
}

// Makes a copy, so GetGuaranteedRewardItems can append to it without touching the table.
Level::ItemPairs ListOf(const Tables::Vector<Tables::ItemPair>& items) {
  return {items.begin(), items.end()};
}

// Returns the loots of a level, without unknown ones.
std::vector<std::shared_ptr<StaticLoot>> LootsOf(Data::DataRoot& dataRoot,
                                                 const Tables::StaticLevelEntity& row) {
  std::vector<std::shared_ptr<StaticLoot>> loots;
  for (const uint16_t id : row.RewardLootIds()) {
    if (auto loot = dataRoot.Loots().Find(id)) {
      loots.push_back(std::move(loot));
    } else if (MissingRows::Of(dataRoot).IsFirstMiss<StaticLoot>(id)) {
      GLog::Warning(Base::Format("Could not find loot with ID {0}", id));
    }
  }
  return loots;
}

}  // namespace

void Level::UpdateData(Data::DataRoot& dataRoot, const Tables::StaticLevelEntity& row) {
  RowWrapper::UpdateData(dataRoot, row);
  // Has to follow the base call, because the sums are read from the new row.
  UpdateLootProbabilities();
}

void Level::UpdateLootProbabilities() {
  _lootProbabilities.Clear();
  for (const auto& loot : LootsOf(Root(), Data())) {
    // The same item can be in several loots of the level. Chances of 0.25 and 0.5 add up to 0.75.
    for (const auto& [itemId, chance] : loot->ItemsProbabilities())
      _lootProbabilities[itemId] += chance;
  }
}

int32_t Level::GetLevelNoToDisplay() const {
  const bool isNewbieEvent =
      Type() == LevelType::NewbieEventCollect || Type() == LevelType::NewbieEventBestScore;
  // Only the last two digits count for the newbie events, so level 203 is shown as 3.
  return isNewbieEvent ? LevelNo() % 100 : LevelNo();
}

std::shared_ptr<LevelTier> Level::Tier() const {
  return Root().LevelTiersCache().GetTier(Data().TierId());
}

std::shared_ptr<PlayerLevel> Level::GetPlayerLevel() const {
  for (const auto& [id, level] : Root().PlayerLevelsCache().Data()) {
    // Levels of different types can share a number, so both have to match.
    if (level->Data().No() == LevelNo() && level->Data().Type() == Type()) return level;
  }
  return nullptr;
}

bool Level::IsCleared() const {
  // The player's number is that of the level he has reached, which isn't cleared yet. At 8, level
  // 7 is cleared and level 8 isn't.
  return LevelNo() < Root().CurrentPlayer().GetLevelNo(Type());
}

// With campaign progress at 8, level 7 is Completed, 8 is Current and 9 is Next. Bonus is never
// returned here.
CampaignProvinceLevelState Level::CurrentState() const {
  const uint16_t reached = Root().CurrentPlayer().Get().NoCampaign();
  if (LevelNo() == reached) return CampaignProvinceLevelState::Current;
  return LevelNo() < reached ? CampaignProvinceLevelState::Completed
                             : CampaignProvinceLevelState::Next;
}

std::vector<std::shared_ptr<EnemyTemplate>> Level::GetEnemies() const {
  std::vector<std::shared_ptr<EnemyTemplate>> enemies;
  // Adds one entry per id, in the order of the row, so repeated enemies stay repeated.
  for (const uint16_t id : Data().EnemiesIds())
    enemies.push_back(Root().EnemiesTemplates().GetOrDefault(id, true));
  return enemies;
}

// Joins the items of all known loots. An item that is in several loots or rows appears several
// times.
std::vector<std::shared_ptr<ItemTemplate>> Level::GetLevelRewards() const {
  std::vector<std::shared_ptr<ItemTemplate>> rewards;
  for (const auto& loot : LootsOf(Root(), Data())) {
    const auto items = loot->GetPossibleItems();
    rewards.insert(rewards.end(), items.begin(), items.end());
  }
  return rewards;
}

Level::ItemPairs Level::GetPossibleItems() const {
  return ListOf(Data().RewardItems());
}

Level::ItemPairs Level::GetTowerRewards() const {
  return ListOf(Data().TowerRewardItems());
}

// Any type other than the two idle ones gives 0.
float Level::GetIdleRewardPerMin(Tables::ItemType type) const {
  if (type == Tables::ItemType::IdleElixir) return Data().IdleElixirPerMin();
  return type == Tables::ItemType::IdleGold ? Data().IdleGoldPerMin() : 0;
}

// The types that aren't listed here make MayBringHero return true without a look at the rewards.
bool Level::HasGuaranteedRewards() const {
  switch (Type()) {
    case LevelType::ExpeditionElixir:
    case LevelType::ExpeditionGem:
    case LevelType::ExpeditionBattleItems:
    case LevelType::ExpeditionGold:
    case LevelType::ExpeditionHeroShards:
    case LevelType::Tower:
    case LevelType::GhostTower:
    case LevelType::Tutorial:
      return true;
    default:
      return false;
  }
}

std::vector<RewardEntrySlot> Level::GetGuaranteedRewards() const {
  std::vector<RewardEntrySlot> rewards;
  for (const auto& item : IsTower(Type()) ? GetTowerRewards() : GetGuaranteedRewardItems())
    rewards.push_back(RewardEntrySlot::From(item));
  // A hero comes after the items. Towers skip this step, even if their row names a hero.
  if (!IsTower(Type()) && Data().ExpeditionRewardHero() != 0) {
    rewards.push_back({.HeroTemplateId = Data().ExpeditionRewardHero(),
                       .Amount = Data().ExpeditionRewardHeroAmount()});
  }
  return rewards;
}

bool Level::MayBringHero() const {
  return !HasGuaranteedRewards() ||
         std::ranges::any_of(GetGuaranteedRewards(), [](const RewardEntrySlot& reward) {
           // A hero with an amount of 0 takes up no room.
           return reward.HeroTemplateId != 0 && reward.Amount != 0;
         });
}

Level::ItemPairs Level::GetGuaranteedRewardItems() const {
  ItemPairs items = ListOf(Data().ExpeditionRewardItems());
  // The first victory's reward goes to the end, so that a regular item, if there is one, stays at
  // the front for GetGuaranteedRewardItemTemplates.
  if (IsFirstWinRewardLeft()) {
    items.push_back(Tables::BuildItemPair(Data().ExpeditionFirstWinRewardItem(),
                                          Data().ExpeditionFirstWinRewardAmount()));
  }
  return items;
}

// Item id 0 means that the level has no such reward. A cleared level has none left, whatever its
// record says.
bool Level::IsFirstWinRewardLeft() const {
  if (Data().ExpeditionFirstWinRewardItem() == 0 || IsCleared()) return false;
  const auto playerLevel = GetPlayerLevel();
  // Without a record the reward can't have been taken, so it is still left.
  return !playerLevel || !playerLevel->Data().IsFirstWinExpeditionRewardTaken();
}

std::shared_ptr<ItemTemplate> Level::GetGuaranteedRewardItemTemplates() const {
  const ItemPairs items = GetGuaranteedRewardItems();
  // The list has to be checked before front(), which is undefined for an empty vector.
  if (items.empty()) return nullptr;
  return Root().ItemsTemplates().GetOrDefault(items.front().ItemId(), true);
}

}  // namespace Brannick::Model
