#pragma once

#include <cstdint>
#include <vector>

#include "base/liveness.h"
#include "framework/core/events/weak_event.h"

namespace Brannick {
class ServiceLocator;
}

namespace Brannick::Model {

// All heroes that the player has ever owned.
class CollectionManager final : public Base::Living {
 public:
  using HeroIds = std::vector<uint16_t>;

  explicit CollectionManager(ServiceLocator& services) : _services(services) {}

  // Called when the first screen is shown and the player is known.
  void Initialize();
  bool IsInCollection(uint16_t heroTemplateId) const;
  // Whether this hero was added to the collection when the player's heroes last changed.
  bool IsNewHero(uint16_t heroTemplateId) const;

 private:
  void OnHeroesUpdated(const Ostrel::Core::EventArgs&);

  ServiceLocator& _services;
  HeroIds _collection;
  HeroIds _newHeroes;
};

}  // namespace Brannick::Model
