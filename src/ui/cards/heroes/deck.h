#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "base/enum_names.h"
#include "ui/cards/heroes/hero_slots.h"

// The list of all the player's heroes, from which he fills a team.
namespace Brannick::Ui {

// Places for his heroes, which are otherwise like the given one, and free ones for as many as he
// can still have.
std::vector<HeroSlotPointer> DeckSlots(const HeroSlot& like);

// Why the list shows nobody, if it doesn't.
enum class NoHeroes : int32_t { HeroesShown, NoHeroesOwned, AllFiltered };
constexpr auto EnumNames(NoHeroes) {
  using enum NoHeroes;
  return std::to_array<Base::EnumEntry>({{HeroesShown, "HeroesShown"},
                                         {NoHeroesOwned, "NoHeroesOwned"},
                                         {AllFiltered, "AllFiltered"}});
}
NoHeroes WhyNoHeroes(const std::vector<HeroSlotPointer>& shown);

}  // namespace Brannick::Ui
