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
  // Won after some kills, and lost after some moves.
  bool IsGoalGameController() const { return Data().IsGoal(); }
  uint8_t GoalMovesToLoose() const { return Data().GoalMovesToLoose(); }
  uint8_t GoalEnemiesToKill() const { return Data().GoalEnemiesToKill(); }

  // Null when there is none.
  std::shared_ptr<LevelTier> Tier() const;
  // What the player has reached here; null when he was never here.
  std::shared_ptr<PlayerLevel> GetPlayerLevel() const;
  bool IsCleared() const;
  // By how far he is in the campaign, whatever type this level has.
  CampaignProvinceLevelState CurrentState() const;
  std::vector<std::shared_ptr<EnemyTemplate>> GetEnemies() const;

  // Chances by item template.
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
  // Whom the player needs a place for.
  bool MayBringHero() const;
  // With that for the first victory as long as the player can get it.
  ItemPairs GetGuaranteedRewardItems() const;
  // The first of them; null when there is none.
  std::shared_ptr<ItemTemplate> GetGuaranteedRewardItemTemplates() const;

 private:
  void UpdateLootProbabilities();
  bool IsFirstWinRewardLeft() const;

  Base::OrderedMap<uint16_t, float> _lootProbabilities;
};
using ILevel = Level;

}  // namespace Brannick::Model
