/*
 * Owns the helper objects for the player's summons, missions, offers and similar actions, and
 * hands them out by reference, so they live as long as this object. Alongside them it stores the
 * hero capacities, which OnDataUpdated refreshes from the player table, and the id of the current
 * battle event, which callers set.
 */
#pragma once

#include <cstdint>
#include <optional>

#include "app/contract/forward.h"
#include "base/liveness.h"
#include "data/root/data_root.h"
#include "framework/core/events/weak_event.h"
#include "model/actions/milestone_actions.h"
#include "model/actions/offer_actions.h"
#include "model/heroes/collection_manager.h"
#include "model/missions/missions.h"
#include "model/missions/missions_actions.h"
#include "model/summons/summons.h"

namespace Brannick::Model {

// The player's actions, the capacity for his heroes, and the event that he is playing. His own data
// is in CurrentPlayer.
class CurrentPlayerServices final : public Base::Living {
 public:
  explicit CurrentPlayerServices(ServiceLocator& services);

  // Raised when the capacity for heroes has changed.
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> DataUpdatedEvent;

  // The capacity getters return the values from the last OnDataUpdated, and 0 before the first
  // one.
  int32_t HeroesCapacity() const { return _heroesCapacity; }
  int32_t ExtraHeroesCapacity() const { return _extraHeroesCapacity; }
  int32_t WholeHeroesCapacity() const { return _heroesCapacity + _extraHeroesCapacity; }
  bool IsHeroesDeckFull() const;

  const std::optional<uint64_t>& CurrentBattleEventId() const { return _currentBattleEventId; }
  // Passing nullopt clears the id. Setting it raises no event.
  void SetCurrentBattleEventId(std::optional<uint64_t> id) { _currentBattleEventId = id; }

  // All heroes that the player has ever owned.
  Model::CollectionManager& CollectionManager() { return _collectionManager; }
  // Returned as mutable, like the collection manager; the helpers below are handed out as const.
  PlayerSummonsCollection& SummonsCollection() { return _summonsCollection; }
  const MissionsDataHelper& PlayerMissions() const { return _playerMissions; }
  const Model::PlayerMissionsActions& PlayerMissionsActions() const {
    return _playerMissionsActions;
  }
  const Model::PlayerIdle& PlayerIdle() const { return _playerIdle; }
  const Model::PlayerGamePasses& PlayerGamePasses() const { return _playerGamePasses; }
  const Model::PlayerMilestoneActions& PlayerMilestoneActions() const {
    return _playerMilestoneActions;
  }
  const Model::PlayerOffersActions& PlayerOffersActions() const { return _playerOffersActions; }

 private:
  void OnDataUpdated();

  Data::DataRoot& _dataRoot;
  // Both capacities also serve as the old values against which OnDataUpdated detects a change.
  int32_t _heroesCapacity = 0;
  int32_t _extraHeroesCapacity = 0;
  std::optional<uint64_t> _currentBattleEventId;
  // The helpers are built in the order of declaration, before the constructor's body starts to
  // follow the player table.
  Model::CollectionManager _collectionManager;
  PlayerSummonsCollection _summonsCollection;
  const MissionsDataHelper _playerMissions;
  const Model::PlayerMissionsActions _playerMissionsActions;
  const Model::PlayerIdle _playerIdle;
  const Model::PlayerGamePasses _playerGamePasses;
  const Model::PlayerMilestoneActions _playerMilestoneActions;
  const Model::PlayerOffersActions _playerOffersActions;
};

}  // namespace Brannick::Model
