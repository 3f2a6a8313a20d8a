/*
 * Watches the player table for changes to the two hero capacities. OnDataUpdated compares the row
 * with the stored pair and raises DataUpdatedEvent only if one of them differs.
 */
#include "model/player/current_player_services.h"

#include <tuple>

#include "app/contract/service_locator.h"
#include "data/root/follow_tables.h"
#include "model/heroes/heroes_inventory.h"
#include "model/player/current_player.h"

namespace Brannick::Model {

CurrentPlayerServices::CurrentPlayerServices(ServiceLocator& services)
    : _dataRoot(*services.DataRoot()),
      _collectionManager(services),
      _summonsCollection(services),
      _playerMissions(services),
      _playerMissionsActions(services),
      _playerIdle(services),
      _playerGamePasses(services),
      _playerMilestoneActions(services),
      _playerOffersActions(services) {
  Data::FollowTables<Tables::Player>(_dataRoot, *this, &CurrentPlayerServices::OnDataUpdated);
}

// A deck that exactly reaches the limit is full: 100 heroes with a capacity of 80 + 20.
bool CurrentPlayerServices::IsHeroesDeckFull() const {
  return std::ssize(_dataRoot.HeroesInventory().Data()) >= WholeHeroesCapacity();
}

void CurrentPlayerServices::OnDataUpdated() {
  const Tables::Player& player = _dataRoot.CurrentPlayer().Get();
  const std::tuple now(player.HeroesCapacity(), player.ExtraHeroesCapacity());
  if (now == std::tie(_heroesCapacity, _extraHeroesCapacity)) return;
  // The new values are stored before the event is raised, so handlers that call the getters see
  // them.
  std::tie(_heroesCapacity, _extraHeroesCapacity) = now;
  DataUpdatedEvent.Invoke({});
}

}  // namespace Brannick::Model
