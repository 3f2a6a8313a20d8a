#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "base/enum_names.h"
#include "base/ordered_map.h"
#include "data/tables/static/items.h"
#include "data/tables/static/levels.h"
#include "model/records/reward_entry_slot.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

class EnemyTemplate;
class ItemTemplate;
class LevelTier;
class PlayerLevel;

enum class CampaignProvinceLevelState : int32_t { Completed, Current, Next, Bonus };
constexpr auto EnumNames(CampaignProvinceLevelState) {
  using enum CampaignProvinceLevelState;
  return std::to_array<Base::EnumEntry>(
      {{Completed, "Completed"}, {Current, "Current"}, {Next, "Next"}, {Bonus, "Bonus"}});
}

// One battle of the campaign or of another mode.
class Level final : public RowWrapper<Level, Tables::StaticLevelEntity> {
 public:
  using ItemPairs = std::vector<Tables::ItemPair>;

  void UpdateData(Data::DataRoot& dataRoot, const Tables::StaticLevelEntity& row);

  Tables::LevelType Type() const { return Data().Type(); }
  uint16_t LevelNo() const { return Data().No(); }
  int32_t GetLevelNoToDisplay() const;
  uint8_t EnergyCost() const { return Data().EnergyCost(); }
  uint64_t BackgroundFileId() const { return Data().BackgroundFile(); }
  float TowerBossDeathHpMultiplier() const { return Data().TowerBossDeathHPMultiplier(); }
  uint32_t ExpeditionRequiredSkipTeamPower() const {
    return Data().ExpeditionRequiredSkipTeamPower();
  }
  // Whether the player wins by a number of kills, and loses after a number of moves.
  bool IsGoalGameController() const { return Data().IsGoal(); }
  uint8_t GoalMovesToLoose() const { return Data().GoalMovesToLoose(); }
  uint8_t GoalEnemiesToKill() const { return Data().GoalEnemiesToKill(); }

  // Null if the level has no tier.
  std::shared_ptr<LevelTier> Tier() const;
  // The player's record for this level. Null if he has never played it.
  std::shared_ptr<PlayerLevel> GetPlayerLevel() const;
  bool IsCleared() const;
  // Compares this level's number with the player's progress in the campaign, even if the level
  // belongs to another mode.
  CampaignProvinceLevelState CurrentState() const;
  std::vector<std::shared_ptr<EnemyTemplate>> GetEnemies() const;

  // The chances by the id of the item's template.
  const Base::OrderedMap<uint16_t, float>& LootProbabilities() const { return _lootProbabilities; }
  std::vector<std::shared_ptr<ItemTemplate>> GetLevelRewards() const;
  ItemPairs GetPossibleItems() const;
  ItemPairs GetTowerRewards() const;
  uint32_t ExtraItem() const { return Data().RewardExtraItem(); }
  uint64_t ExtraItemAmount() const { return Data().RewardExtraItemAmount(); }
  uint16_t ExtraHero() const { return Data().RewardExtraHero(); }
  uint32_t ExtraHeroAmount() const { return Data().RewardExtraHeroAmount(); }
  float GetIdleRewardPerMin(Tables::ItemType type) const;

  bool HasGuaranteedRewards() const;
  std::vector<RewardEntrySlot> GetGuaranteedRewards() const;
  // Whether the rewards may include a hero, so that the player needs room for another hero.
  bool MayBringHero() const;
  // Includes the reward for the first victory, as long as the player can get it.
  ItemPairs GetGuaranteedRewardItems() const;
  // The template of the first guaranteed item, or null.
  std::shared_ptr<ItemTemplate> GetGuaranteedRewardItemTemplates() const;

 private:
  void UpdateLootProbabilities();
  bool IsFirstWinRewardLeft() const;

  Base::OrderedMap<uint16_t, float> _lootProbabilities;
};
using ILevel = Level;

}  // namespace Brannick::Model
