#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "base/enum_names.h"
#include "ui/cards/heroes/hero_slots.h"

// The list of all the player's heroes, from which he fills a team.
namespace Brannick::Ui {

// Returns a copy of `like` for each hero of the player, and empty slots for the heroes that he
// still has room for.
std::vector<HeroSlotPointer> DeckSlots(const HeroSlot& like);

// Whether the list shows heroes, and if not, why.
enum class NoHeroes : int32_t { HeroesShown, NoHeroesOwned, AllFiltered };
NoHeroes WhyNoHeroes(const std::vector<HeroSlotPointer>& shown);

}  // namespace Brannick::Ui
