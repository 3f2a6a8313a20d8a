/*
 * Opens the rewards popup for an answer that updated the rewards table, provided that there is a
 * panels manager.
 */
#include "model/actions/player_actions.h"

#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "data/tables/player/rewards.h"
#include "model/records/rewards_popup_config.h"

namespace Brannick::Model {

void ShowRewards(ServiceLocator& services, const FlatBuffersNetworkResponse& answer) {
  ShowRewards(services, answer, RewardsPopupConfig());
}

void ShowRewards(ServiceLocator& services, const FlatBuffersNetworkResponse& answer,
                 RewardsPopupConfig config) {
  // Locked rewards in `config` don't open the popup by themselves: the answer must contain rewards
  // too.
  if (!answer.WasTypeUpdated<Tables::Rewards>() || !services.PanelsManager()) return;
  services.PanelsManager()->Open(std::move(config));
}

}  // namespace Brannick::Model
