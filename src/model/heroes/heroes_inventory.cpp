/*
 * Computes the power of the strongest team of a given size from the powers of all heroes in the
 * inventory.
 */
#include "model/heroes/heroes_inventory.h"

#include <algorithm>
#include <functional>
#include <numeric>
#include <vector>

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<HeroesInventory> registered;

}  // namespace

int64_t HeroesInventory::MaxPossibleMight(int32_t teamSize) {
  std::vector<int64_t> powers;
  for (const auto& [id, hero] : Data())
    powers.push_back(hero->Power());
  // Keeps the iterator inside the vector: with 3 heroes and a team size of 5, all 3 are summed.
  const auto strongest = powers.begin() + std::clamp<ptrdiff_t>(teamSize, 0, std::ssize(powers));
  std::partial_sort(powers.begin(), strongest, powers.end(), std::greater());
  return std::accumulate(powers.begin(), strongest, int64_t{0});
}

}  // namespace Brannick::Model
