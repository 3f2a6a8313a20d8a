#pragma once

#include "app/contract/panels_manager.h"
#include "base/liveness.h"
#include "services/social/campaign_victory.h"

namespace Brannick {

// Asks the player how he likes the game when he returns to the main screen after a victory in the
// campaign.
class RateUsManager final : public Base::Living {
 public:
  explicit RateUsManager(ServiceLocator& services) : _services(services) {}

  // Called when the first screen opens.
  void Initialize();
  // Called when the player has rated the game.
  void Disable();

  bool ShouldShowRateUsPopup() const;
  void ShowRateUsPopup() const;

 private:
  void OnPanelChange(const IPanelsManager::PanelLoadedEventArgs& args);

  ServiceLocator& _services;
  CampaignVictory _victory;
};

}  // namespace Brannick
