#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "app/contract/panel_config.h"
#include "app/contract/panel_type.h"
#include "base/callback.h"
#include "model/records/reward_entry_slot.h"
#include "platform/scene/handle.h"

namespace Brannick::Ui {
class CurrencyAnimationManager;
}

namespace Brannick::Model {

// The content of the popup for granted rewards.
struct RewardsPopupConfig {
  static constexpr auto Screen = PanelType::RewardsPopup;

  std::string Title;                        // if empty, the usual title
  Base::Callback<void()> OnRewardsClaimed;  // called when the popup closes
  // When the popup closes, rewards for which CanPlayCurrencyAnimation returns true fly to their
  // counters.
  Platform::Handle<Ui::CurrencyAnimationManager> CurrencyAnimationManager;
  Base::Callback<bool(const RewardEntrySlot&)> CanPlayCurrencyAnimation;
  float CurrencyAnimationRatio = 1;
  std::vector<RewardEntrySlot> Rewards;
  bool UseServerRewards = true;  // whether to add the last rewards that the server has sent
  std::vector<RewardEntrySlot> LockedRewards;
};

// The content of the popup for a new player level.
struct PlayerLevelUpPopupConfig final : RewardsPopupConfig {
  static constexpr auto Screen = PanelType::PlayerLevelPopup;

  explicit PlayerLevelUpPopupConfig(int32_t oldLevel = 0, int32_t newLevel = 0,
                                    std::vector<RewardEntrySlot> rewards = {})
      : OldLevel(oldLevel), NewLevel(newLevel) {
    Rewards = std::move(rewards);
    UseServerRewards = false;
  }

  int32_t OldLevel;
  int32_t NewLevel;
};

}  // namespace Brannick::Model
