/*
 * Answers questions about the logged-in player straight from the shared data root, and keeps no
 * copy of its own. Get() finds the player's row by the login id. The other methods combine that
 * row with the game settings, the experience tables and the item inventory. The constructor
 * follows the player table and passes its changes on as CurrentPlayerStateChangedEvent.
 */
#include "model/player/current_player.h"

#include <algorithm>
#include <cmath>

#include "base/format.h"
#include "data/root/follow_tables.h"
#include "data/tables/formulas.h"
#include "data/tables/player/server_state.h"
#include "data/tables/static/game_settings.h"
#include "framework/services/device/device_info.h"
#include "model/heroes/heroes_exps.h"
#include "model/items/items_inventory.h"
#include "model/player/player_exps.h"
#include "services/log/glog.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<CurrentPlayer> registered;

}  // namespace

CurrentPlayer::CurrentPlayer(Data::DataRoot& dataRoot) : _dataRoot(dataRoot) {
  Data::FollowTables<Tables::Player>(
      dataRoot, *this, [](CurrentPlayer& self) { self.CurrentPlayerStateChangedEvent.Invoke({}); });
}

// Falls back to one static empty row, so that callers can chain accessors without a null check.
const Tables::Player& CurrentPlayer::Get() const {
  static const Tables::Player none;
  const Tables::Player* const player = _dataRoot.PlayerDict().Find(_dataRoot.PlayerLogin().Id());
  return player ? *player : none;
}

// Experience is counted as an item in the inventory. The level comes back with the progress as its
// fraction, so cutting off the whole part leaves the progress: 2.5 gives 0.5. Without experience
// or on the last level the number is whole, and the result is 0.
float CurrentPlayer::GetProgressToNextLevel() const {
  const uint32_t experience = _dataRoot.CurrentPlayerItemsInventory().GetTotalItemsAmount(
      _dataRoot.GameSettings().ItemExpId());
  const float level = _dataRoot.PlayerExps().GetPlayerLevelWithProgressRemainder(experience);
  return level - std::trunc(level);
}

uint16_t CurrentPlayer::GetLevelNo(Tables::LevelType levelType) const {
  const Tables::Player& player = Get();
  switch (levelType) {
    case Tables::LevelType::Campaign:
      return player.NoCampaign();
    case Tables::LevelType::ExpeditionElixir:
      return player.NoExpeditionElixir();
    case Tables::LevelType::ExpeditionGem:
      return player.NoExpeditionGem();
    case Tables::LevelType::ExpeditionGold:
      return player.NoExpeditionGold();
    case Tables::LevelType::ExpeditionBattleItems:
      return player.NoExpeditionBattleItems();
    case Tables::LevelType::ExpeditionHeroShards:
      return player.NoExpeditionHeroShards();
    case Tables::LevelType::Tower:
      return player.NoTower();
    case Tables::LevelType::TestingBlast:
      return player.NoBlast();
    case Tables::LevelType::GhostTower:
      return player.NoGhostTower();
    // A type without a case here is logged and reads as level 0.
    default:
      GLog::Info(Base::Format("Not supported LevelType {0}", levelType));
      return 0;
  }
}

bool CurrentPlayer::IsMaxTeamLevelReached() const {
  return Get().TeamLevel() == _dataRoot.HeroesExpsCache().HighestLevelDefined();
}

bool CurrentPlayer::IsAssignedToPlatformAccount() const {
  using Ostrel::Vantic::Devices::Platform;
  switch (Ostrel::Vantic::DeviceInfo::Platform) {
    case Platform::Android:
      return Get().IsAndroidId();
    case Platform::iOS:
      return Get().IsIosId();
    default:
      return false;
  }
}

uint32_t CurrentPlayer::GetPortalSkipTicketsRemainingPurchaseCap() const {
  const uint32_t allowed = _dataRoot.GameSettings().SmashBuyAmount();
  // The min keeps the unsigned subtraction from wrapping: with 5 allowed and 7 bought, it is 5 - 5
  // = 0.
  return allowed - std::min(allowed, Get().ExpeditionSkipTicketsDailyBought());
}

// The price depends on the tickets already bought today as well as on the size of this purchase.
uint32_t CurrentPlayer::GetPortalSmashPrice(uint32_t purchaseSize) const {
  return Tables::SkipTicketsPrice(Get().ExpeditionSkipTicketsDailyBought(), purchaseSize,
                                  _dataRoot.GameSettings());
}

}  // namespace Brannick::Model
