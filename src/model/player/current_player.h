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

  // An empty row before he has logged in.
  const Tables::Player& Get() const;

  // From 0 to 1.
  float GetProgressToNextLevel() const;
  // How far he has come in the levels of that type.
  uint16_t GetLevelNo(Tables::LevelType levelType) const;
  bool IsMaxTeamLevelReached() const;
  // Whether his account is tied to one of the platform.
  bool IsAssignedToPlatformAccount() const;

  // How many tickets that skip a portal battle he may still buy today, and what so many cost him.
  uint32_t GetPortalSkipTicketsRemainingPurchaseCap() const;
  uint32_t GetPortalSmashPrice(uint32_t purchaseSize) const;

 private:
  Data::DataRoot& _dataRoot;
};

}  // namespace Brannick::Model
