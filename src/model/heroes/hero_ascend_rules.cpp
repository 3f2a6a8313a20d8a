/*
 * Decides which heroes can be spent to give another hero a star. The cache finds the rule by the
 * stars that the hero would reach, and the rule then compares stars and either colour or template
 * for each slot.
 */
#include "model/heroes/hero_ascend_rules.h"

#include "model/heroes/hero_template.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<HeroAscendRulesCache> registered;

}  // namespace

uint8_t AscendRule::GetRequiredQuality(uint32_t slotNumber) const {
  if (slotNumber == 1) return Data().RequiredQuality1();
  return slotNumber == 2 ? Data().RequiredQuality2() : 0;
}

bool AscendRule::IsColorRequired(uint32_t slotNumber) const {
  if (slotNumber == 1) return Data().IsRequiredColor1();
  return slotNumber == 2 && Data().IsRequiredColor2();
}

bool AscendRule::CanBeUsed(const IHeroInstance* mainHero, const IHeroInstance* hero) const {
  return CanBeUsedInSlot(mainHero, hero, 1) || CanBeUsedInSlot(mainHero, hero, 2);
}

bool AscendRule::CanBeUsedInSlot(const IHeroInstance* mainHero, const IHeroInstance* hero,
                                 int32_t slotNumber) const {
  // Slot 0 is refused too, since the main hero is already in it. Neither locks nor whether both
  // pointers are the same hero are checked here, so callers must do that.
  if (!mainHero || !hero || (slotNumber != 1 && slotNumber != 2)) return false;
  const auto slot = static_cast<uint32_t>(slotNumber);
  if (hero->Stars() != GetRequiredQuality(slot)) return false;
  const Tables::StaticHeroEntity wanted = mainHero->Template()->Data();
  const Tables::StaticHeroEntity offered = hero->Template()->Data();
  if (IsColorRequired(slot)) return offered.Color() == wanted.Color();
  // Without the check for 0, two heroes whose templates have no id would pass as copies of each
  // other.
  return offered.Id() == wanted.Id() && offered.Id() != 0;
}

std::shared_ptr<AscendRule> HeroAscendRulesCache::RuleFor(const IHeroInstance* mainHero) {
  // Rules are stored by their result: a hero with 4 stars needs the rule for 5.
  return mainHero ? GetPromoRuleByQuality(mainHero->Stars() + 1) : nullptr;
}

int32_t HeroAscendRulesCache::GetSlotsCount(const IHeroInstance* mainHero) {
  const auto rule = RuleFor(mainHero);
  return rule ? rule->GetSlotsCount() : 0;
}

bool HeroAscendRulesCache::CanBeUsed(const IHeroInstance* mainHero, const IHeroInstance* hero) {
  const auto rule = RuleFor(mainHero);
  return rule && rule->CanBeUsed(mainHero, hero);
}

}  // namespace Brannick::Model
