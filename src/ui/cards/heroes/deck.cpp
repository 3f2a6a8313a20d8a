/*
 * Builds the slots for the list of the player's heroes and tells why that list may show none.
 */
#include "ui/cards/heroes/deck.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "model/heroes/heroes_inventory.h"
#include "model/player/current_player_services.h"

namespace Brannick::Ui {

std::vector<HeroSlotPointer> DeckSlots(const HeroSlot& like) {
  const auto& services = SceneObject::Services();
  std::vector<HeroSlotPointer> slots;
  for (const auto& [id, hero] : services.DataRoot()->HeroesInventory().Data()) {
    slots.push_back(std::make_shared<HeroSlot>(like));
    slots.back()->HeroInstance = hero;
  }
  // Three heroes with a capacity of five get two empty slots. Heroes beyond the capacity keep
  // their slots, as nothing is removed.
  while (std::ssize(slots) < services.CurrentPlayer()->WholeHeroesCapacity())
    slots.push_back(std::make_shared<HeroSlot>());
  return slots;
}

NoHeroes WhyNoHeroes(const std::vector<HeroSlotPointer>& shown) {
  // `all_of` is true for an empty list too, so a list without slots is treated like one with only
  // empty slots.
  if (!std::ranges::all_of(shown, &HeroSlot::IsEmpty)) return NoHeroes::HeroesShown;
  const auto& owned = SceneObject::Services().DataRoot()->HeroesInventory().Data();
  return owned.size() > 0 ? NoHeroes::AllFiltered : NoHeroes::NoHeroesOwned;
}

}  // namespace Brannick::Ui
