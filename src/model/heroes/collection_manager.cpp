/*
 * Keeps track of which hero templates the player has ever owned and which of them came with the
 * latest change. Initialize copies the known collection and subscribes to the inventory. After
 * that, each update compares the owned heroes with the local copy and passes new ones to the
 * badges.
 */
#include "model/heroes/collection_manager.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/tables/player/server_state.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"
#include "model/player/seen_badges.h"

namespace Brannick::Model {

void CollectionManager::Initialize() {
  const auto& known = _services.DataRoot()->PlayerHeroCollection().Collection();
  _collection.assign(known.begin(), known.end());
  _newHeroes.clear();
  _services.DataRoot()->HeroesInventory().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, &CollectionManager::OnHeroesUpdated});
}

bool CollectionManager::IsInCollection(uint16_t heroTemplateId) const {
  return std::ranges::find(_collection, heroTemplateId) != _collection.end();
}

bool CollectionManager::IsNewHero(uint16_t heroTemplateId) const {
  return std::ranges::find(_newHeroes, heroTemplateId) != _newHeroes.end();
}

void CollectionManager::OnHeroesUpdated(const Ostrel::Core::EventArgs&) {
  _newHeroes.clear();
  for (const auto& [id, hero] : _services.DataRoot()->HeroesInventory().Data()) {
    const auto kind = hero->Template();
    const uint16_t templateId = kind->Data().Id();
    if (!kind->Data().InCollection() || IsInCollection(templateId)) continue;
    _newHeroes.push_back(templateId);
    // Added at once, so that IsInCollection skips a second copy of the same hero later in this
    // loop.
    _collection.push_back(templateId);
  }
  // Both lists are already updated here, so heroes found while there are no badges aren't reported
  // by a later update.
  if (_newHeroes.empty() || !_services.SeenBadges()) return;
  _services.SeenBadges()->AddNewUnseenHeroes(_newHeroes);
  _services.SeenBadges()->AddNewHeroesAvatars(_newHeroes);
}

}  // namespace Brannick::Model
