#pragma once

#include <cstdint>
#include <optional>

#include "app/contract/forward.h"
#include "base/liveness.h"
#include "data/root/data_root.h"
#include "framework/core/events/weak_event.h"
#include "model/summons/summons.h"

namespace Brannick::Model {

// What the player does, beside what he is (CurrentPlayer): the places for his heroes and the event
// that he is playing.
class CurrentPlayerServices final : public Base::Living {
 public:
  explicit CurrentPlayerServices(ServiceLocator& services);

  // Raised when he has more or fewer places for heroes.
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> DataUpdatedEvent;

  int32_t HeroesCapacity() const { return _heroesCapacity; }
  int32_t ExtraHeroesCapacity() const { return _extraHeroesCapacity; }
  bool IsHeroesDeckFull() const;

  const std::optional<uint64_t>& CurrentBattleEventId() const { return _currentBattleEventId; }
  void SetCurrentBattleEventId(std::optional<uint64_t> id) { _currentBattleEventId = id; }

  PlayerSummonsCollection& SummonsCollection() { return _summonsCollection; }

 private:
  void OnDataUpdated(const Data::DataUpdatedEventArgs& args);

  Data::DataRoot& _dataRoot;
  int32_t _heroesCapacity = 0;
  int32_t _extraHeroesCapacity = 0;
  std::optional<uint64_t> _currentBattleEventId;
  PlayerSummonsCollection _summonsCollection;
};

}  // namespace Brannick::Model
