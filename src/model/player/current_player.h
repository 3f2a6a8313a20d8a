#pragma once

#include <cstdint>
#include <vector>

#include "base/liveness.h"
#include "data/root/data_root.h"
#include "data/tables/player/player.h"
#include "data/tables/static/levels.h"
#include "framework/core/events/weak_event.h"

namespace Brannick::Model {

struct CurrentPlayerUpdatedEventArgs : Ostrel::Core::EventArgs {};

// The player who is logged in, as the server knows him.
class CurrentPlayer final : public Base::Living {
 public:
  explicit CurrentPlayer(Data::DataRoot& dataRoot);

  Ostrel::Core::BevitorWeakEvent<CurrentPlayerUpdatedEventArgs> CurrentPlayerStateChangedEvent;

  // Returns an empty row if the player hasn't logged in yet.
  const Tables::Player& Get() const;

  // From 0 to 1.
  float GetProgressToNextLevel() const;
  // The number of the last level of this type that the player has reached.
  uint16_t GetLevelNo(Tables::LevelType levelType) const;
  bool IsMaxTeamLevelReached() const;
  // Whether the player's account is connected to an account of the device's platform.
  bool IsAssignedToPlatformAccount() const;

  // How many tickets for skipping portal battles the player can still buy today, and their price.
  uint32_t GetPortalSkipTicketsRemainingPurchaseCap() const;
  uint32_t GetPortalSmashPrice(uint32_t purchaseSize) const;

 private:
  Data::DataRoot& _dataRoot;
};

}  // namespace Brannick::Model
