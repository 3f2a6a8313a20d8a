#pragma once

#include <cstdint>
#include <vector>

#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "model/levels/level.h"
#include "model/records/reward_entry_slot.h"

// What several parts of the home tab ask.
namespace Brannick::Ui {

// The level of the campaign that the player has to win next.
uint16_t CampaignNo();
// What only the first victory over a level brings.
std::vector<Model::RewardEntrySlot> ExtraRewardsOf(const Model::Level& level);

}  // namespace Brannick::Ui
