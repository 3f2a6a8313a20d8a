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

// What the popup of granted rewards shows.
struct RewardsPopupConfig {
  static constexpr auto Screen = PanelType::RewardsPopup;

  std::string Title;                        // empty for the usual one
  Base::Callback<void()> OnRewardsClaimed;  // once the popup closes
  // Rewards for which the test holds fly to their counters then.
  Platform::Handle<Ui::CurrencyAnimationManager> CurrencyAnimationManager;
  Base::Callback<bool(const RewardEntrySlot&)> CanPlayCurrencyAnimation;
  float CurrencyAnimationRatio = 1;
  std::vector<RewardEntrySlot> Rewards;
  bool UseServerRewards = true;  // those of the last answer as well
  std::vector<RewardEntrySlot> LockedRewards;
};

// The same for a new level of the player.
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
