/*
 * Reads the player's id and name from the data root at each call, keeps no copy, and gives id 0 an
 * empty name.
 */
#include "data/root/player_profile.h"

#include "data/root/data_root.h"
#include "data/tables/player/player.h"
#include "data/tables/player/server_state.h"

namespace Brannick::Data {

uint64_t PlayerProfile::PlayerID() const {
  return _dataRoot.PlayerLogin().Id();
}

std::string PlayerProfile::DisplayName() const {
  if (PlayerID() == 0) return "";
  const Tables::Player* const player = _dataRoot.PlayerDict().Find(PlayerID());
  return player ? player->Name().value_or("") : "";
}

}  // namespace Brannick::Data
