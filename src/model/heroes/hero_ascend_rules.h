#pragma once

#include <cstdint>
#include <memory>

#include "data/root/data_cache.h"
#include "data/tables/static/heroes.h"
#include "model/heroes/hero_interface.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

// Which heroes it takes to give a hero one star more. They go into slots 1 and 2; slot 0 is the
// hero itself.
class AscendRule final : public RowWrapper<AscendRule, Tables::StaticHeroAscendRuleEntity> {
 public:
  // With the hero's own.
  int32_t GetSlotsCount() const { return Data().RequiredQuality2() != 0 ? 3 : 2; }
  // The stars that a hero in this slot has.
  uint8_t GetRequiredQuality(uint32_t slotNumber) const;
  // Whether any hero of the same colour will do, rather than a copy.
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

  // By the stars that the hero will have. Null when there is none.
  std::shared_ptr<AscendRule> GetPromoRuleByQuality(uint16_t stars) { return Find(stars); }
  // 0 when the hero is null or can't get another star.
  int32_t GetSlotsCount(const IHeroInstance* mainHero);
  bool CanBeUsed(const IHeroInstance* mainHero, const IHeroInstance* hero);

 private:
  std::shared_ptr<AscendRule> RuleFor(const IHeroInstance* mainHero);
};

}  // namespace Brannick::Model
