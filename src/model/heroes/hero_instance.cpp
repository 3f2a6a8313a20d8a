/*
 * Calculates the level, stats and power of an owned hero and answers whether he can be improved or
 * given away. The level comes from the team and is limited by the hero's stars. Stats and power go
 * through small caches that are checked against a Grade on each call, so nothing has to clear them
 * when the team or the hero changes.
 */
#include "model/heroes/hero_instance.h"

#include <algorithm>

#include "app/contract/send.h"
#include "app/contract/service_locator.h"
#include "model/heroes/ascend_auto_fill.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_exps.h"
#include "model/player/current_player.h"
#include "net/requests/hero_requests.h"

namespace Brannick::Model {

void HeroInstance::UpdateData(Data::DataRoot& dataRoot, const Tables::PlayerHeroRef& row) {
  RowWrapper::UpdateData(dataRoot, row);
  // The lock has its own field because SetIsLocked changes it without touching the row. New data
  // from the row replaces that value.
  _isLocked = row.IsLocked();
}

std::shared_ptr<HeroTemplate> HeroInstance::Template() const {
  return Root().HeroesTemplates().GetOrDefault(Data().HeroTpl(), true);
}

uint32_t HeroInstance::Power() const {
  return PowerAt(Level());
}

uint16_t HeroInstance::Level() const {
  return ClampLevel(Root().CurrentPlayer().Get().TeamLevel());
}

uint16_t HeroInstance::ClampLevel(uint16_t level) const {
  return std::min(level, Root().HeroesExpsCache().GetMaxLevelForStars(Stars()));
}

bool HeroInstance::IsMaxLevel() const {
  return Root().HeroesExpsCache().GetMaxLevelForStars(Stars()) == Level();
}

bool HeroInstance::IsMaxPromote() const {
  return !Root().HeroesExpsCache().GetNextPromoteLevel(Level());
}

bool HeroInstance::IsMaxAscend() const {
  return !Root().HeroesExpsCache().GetNextAscendLevel(Level(), Stars());
}

bool HeroInstance::CanBeAscended() const {
  return Root().AscendAutoFill().CanBePromote(*this);
}

std::optional<uint8_t> HeroInstance::TryGetPositionInTeam(int32_t teamIndex) const {
  const auto positions = Data().TeamPositions();
  // The negative check must come first, since the cast would turn -1 into a huge index.
  if (teamIndex < 0 || static_cast<size_t>(teamIndex) >= positions.size()) return std::nullopt;
  return positions[static_cast<size_t>(teamIndex)];
}

bool HeroInstance::IsPossibleAscendCandidate(bool includeMaxStars) const {
  if (Stars() < 3) return false;
  const auto heroTemplate = Template();
  const int32_t mostStars = heroTemplate->Data().StarsMax();
  // If the template allows 5 stars, a hero with 5 only passes with includeMaxStars, and one with 6
  // never does.
  if (includeMaxStars ? Stars() > mostStars : Stars() >= mostStars) return false;
  return !heroTemplate->Data().IsTrainer();
}

// Not the opposite of IsPossibleAscendCandidate: a hero with 3 or more stars who has reached his
// template's maximum and is no trainer fails here, and may fail there too.
bool HeroInstance::IsRecommendedToSacrifice() const {
  return Stars() < 3 || Template()->Data().IsTrainer();
}

void HeroInstance::SetIsLocked(bool isLocked, ServiceLocator& services) {
  _isLocked = isLocked;
  Send<Net::LockHeroRequest>(services, this, Data().Id(), isLocked);
}

uint32_t HeroInstance::GetAtkForLevel(uint16_t level) const {
  return Stat(_attack, level, Tables::HeroAttack);
}

uint32_t HeroInstance::GetDefForLevel(uint16_t level) const {
  return Stat(_defence, level, Tables::HeroDefence);
}

uint32_t HeroInstance::GetHpForLevel(uint16_t level) const {
  return Stat(_health, level, Tables::HeroHealth);
}

// The key of all four caches. Whatever else a formula comes to depend on must be added here, or
// old values will be returned.
HeroInstance::Grade HeroInstance::GradeAt(uint16_t level) const {
  return {.StatsVersion = Root().HeroesTemplates().StatsVersion(),
          .Template = Data().HeroTpl(),
          .Level = level,
          .Stars = Stars(),
          .SkillLevel = SkillLevel()};
}

// The level isn't limited here, so callers pass one that is. A new calculation also fills the
// caches of the three stats for this level.
uint32_t HeroInstance::PowerAt(uint16_t level) const {
  return _power.ValidateAndGetValue(GradeAt(level), [&] {
    return Tables::HeroPower({.Attack = GetAtkForLevel(level),
                              .Defence = GetDefForLevel(level),
                              .Health = GetHpForLevel(level),
                              .SkillLevel = SkillLevel()},
                             Root().GameSettings());
  });
}

template <class Formula>
uint32_t HeroInstance::Stat(CachedStat& stat, uint16_t level, Formula formula) const {
  // Each cache holds one grade only, so asking for two levels in turn calculates the stat every
  // time.
  return stat.ValidateAndGetValue(GradeAt(level), [&] {
    return formula(Template()->Data(), Root().GameSettings(),
                   Tables::HeroGrade{.Stars = Stars(), .Level = level});
  });
}

}  // namespace Brannick::Model
