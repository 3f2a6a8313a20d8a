#pragma once

#include <cstdint>

#include "data/root/data_cache.h"
#include "model/heroes/hero_instance.h"

namespace Brannick::Model {

// All heroes of the player.
class HeroesInventory final
    : public Data::DictionaryDataCache<Tables::PlayerHeroRef, HeroInstance> {
 public:
  explicit HeroesInventory(Data::DataRoot& dataRoot) : DictionaryDataCache(dataRoot) {}

  bool Contains(uint64_t heroId) { return Data().Contains(heroId); }
  // The power of the strongest team that the player could have.
  int64_t MaxPossibleMight(int32_t teamSize);

 private:
  bool ShouldSkipDataObject(const Tables::PlayerHeroRef& hero) const override {
    return hero.IsDeleted();
  }
};

}  // namespace Brannick::Model
