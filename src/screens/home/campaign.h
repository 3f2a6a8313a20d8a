#pragma once

#include <cstdint>
#include <vector>

#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "model/levels/level.h"
#include "model/records/reward_entry_slot.h"

// Campaign functions that several parts of the home tab use.
namespace Brannick::Ui {

// Returns the campaign level that the player has to win next.
uint16_t CampaignNo();
// Returns the rewards that only the first victory in a level gives.
std::vector<Model::RewardEntrySlot> ExtraRewardsOf(const Model::Level& level);

}  // namespace Brannick::Ui
