#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "battle/setup/kinds/battle_providers.h"
#include "model/records/reward_entry_slot.h"

namespace Brannick::Setup {

// The configuration with which the victory and defeat screens are opened.
struct BattleOutcomePanelConfig {
  std::vector<Model::RewardEntrySlot> RewardItems;    // the rewards that the level offers
  std::vector<Model::RewardEntrySlot> RewardedItems;  // the rewards that the player was given
  // The battle screen, which is closed together with the outcome screen. Null outside a battle.
  Platform::Handle<PanelBehaviour> BattlePanel;
  uint16_t LevelNo = 0;
  bool ForceCacheRewards = false;  // true if the level has guaranteed rewards

  // This member and the next two are only used after a defeat.
  std::shared_ptr<IBattleNetworkRequestProvider> LostBattleEndRequestProvider;  // null for none
  bool ShowReviveButton = false;
  uint32_t ReviveCost = 0;  // in gems
};

}  // namespace Brannick::Setup
