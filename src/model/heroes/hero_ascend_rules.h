#pragma once

#include <cstdint>
#include <memory>

#include "data/root/data_cache.h"
#include "data/tables/static/heroes.h"
#include "model/heroes/hero_interface.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

// The heroes that are needed to give a hero another star. They go into slots 1 and 2. Slot 0 is the
// hero itself.
class AscendRule final : public RowWrapper<AscendRule, Tables::StaticHeroAscendRuleEntity> {
 public:
  // Includes the hero's own slot.
  int32_t GetSlotsCount() const { return Data().RequiredQuality2() != 0 ? 3 : 2; }
  // The number of stars that a hero in this slot must have.
  uint8_t GetRequiredQuality(uint32_t slotNumber) const;
  // Whether this slot takes any hero of the same colour. Otherwise, it only takes copies of the
  // hero.
  bool IsColorRequired(uint32_t slotNumber) const;

  bool CanBeUsed(const IHeroInstance* mainHero, const IHeroInstance* hero) const;
  bool CanBeUsedInSlot(const IHeroInstance* mainHero, const IHeroInstance* hero,
                       int32_t slotNumber) const;
};

inline uint16_t ResultQualityOf(const Tables::StaticHeroAscendRuleEntity& row) {
  return row.ResultQuality();
}

class HeroAscendRulesCache final
    : public Data::ArrayDataCache<Tables::StaticHeroAscendRules, AscendRule, ResultQualityOf> {
 public:
  explicit HeroAscendRulesCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // `stars` is the number of stars after the ascension. Null if there is no rule.
  std::shared_ptr<AscendRule> GetPromoRuleByQuality(uint16_t stars) { return Find(stars); }
  // 0 if the hero is null or can't get another star.
  int32_t GetSlotsCount(const IHeroInstance* mainHero);
  bool CanBeUsed(const IHeroInstance* mainHero, const IHeroInstance* hero);

 private:
  std::shared_ptr<AscendRule> RuleFor(const IHeroInstance* mainHero);
};

}  // namespace Brannick::Model
