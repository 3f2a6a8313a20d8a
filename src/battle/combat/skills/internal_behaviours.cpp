/*
 * Lets a hero react to a change of health that is described by the HealthData in the context: by
 * passing on a part as reflected damage, by recording immunity or by taking a share. Each
 * behaviour does nothing if the context has no such data. The results go back into Health().Change
 * under a type of their own, which tells them apart from ordinary attacks.
 */
#include "battle/combat/skills/internal_behaviours.h"

#include <algorithm>
#include <cmath>

#include "base/rounding.h"
#include "battle/combat/heroes/hero.h"
#include "battle/combat/heroes/statuses.h"
#include "battle/combat/skills/battle_context.h"
#include "battle/combat/skills/hero_behaviours.h"

namespace Brannick::Core::Battle {

namespace {

// Returns how many of the heroes share the damage.
template <typename Heroes>
std::int64_t CountSharing(const Heroes& heroes) {
  // Dead heroes don't count, so the living ones take larger parts.
  return std::ranges::count_if(heroes, [](IBattleHero* hero) {
    return !hero->IsDied() && hero->StatusesManager().FindStatusType<SharedDamageStatus>();
  });
}

}  // namespace

bool DamageInternalSkillBehaviour::IsValidTarget(ISkillCaster*, ISkillTarget* target) const {
  return IsAliveHero(target);
}

void DamageInternalSkillBehaviour::ApplySkillInternal(const BattleContextTarget& context,
                                                      CommandList& commands) {
  const HealthData* const damage = context.Get<HealthData>();
  if (!damage) return;
  IBattleHero* const attacker = context.Target()->AsHero();
  // The sign of the value is kept, and rounding down makes a loss larger: 50 percent of -75 is
  // -37.5 and gives -38.
  const auto reflected = Base::Floor<std::int64_t>(_percentOfReflectedDamage / 100 *
                                                   static_cast<double>(damage->Value));
  attacker->Health().Change(reflected, ChangeHealthType::ReflectedDamage, commands, attacker);
}

bool ImmuneInternalSkillBehaviour::IsValidTarget(ISkillCaster*, ISkillTarget* target) const {
  return IsAliveHero(target);
}

void ImmuneInternalSkillBehaviour::ApplySkillInternal(const BattleContextTarget& context,
                                                      CommandList& commands) {
  if (!context.Get<HealthData>()) return;
  IBattleHero* const hero = context.Target()->AsHero();
  // The change of 0 leaves the health as it is and serves to report the immunity.
  hero->Health().Change(0, ChangeHealthType::Immune, commands, hero);
}

bool ShareDamageInternalSkillBehaviour::IsValidTarget(ISkillCaster*, ISkillTarget* target) const {
  return IsAliveHero(target);
}

void ShareDamageInternalSkillBehaviour::ApplySkillInternal(const BattleContextTarget& context,
                                                           CommandList& commands) {
  const HealthData* const damage = context.Get<HealthData>();
  if (!damage) return;
  IBattleHero* const hero = context.Target()->AsHero();
  const HeroSpan players = context.PlayerHeroes();
  // The hero shares with his own side only, so his side has to be found first.
  const bool isPlayers = std::ranges::find(players, hero) != players.end();
  const std::int64_t sharing =
      isPlayers ? CountSharing(players) : CountSharing(context.EnemyHeroes());
  // Without this check, the division below would have a divisor of 0 when nobody shares.
  if (sharing == 0) return;
  // Rounded up, so that the parts cover the whole damage: 100 among 3 heroes gives 34 each, 102 in
  // total.
  const auto part = Base::Ceiling<std::int64_t>(std::abs(static_cast<double>(damage->Value)) /
                                                static_cast<double>(sharing));
  // The invoker is this behaviour and not the hero, because sharing damage would otherwise count as
  // an attack by him.
  hero->Health().Change(-part, ChangeHealthType::SharedDamage, commands, this);
}

}  // namespace Brannick::Core::Battle
