/*
 * Ties a hero's stats, statuses and skill together for both sides of the battle. The stats do
 * their own arithmetic and recording, while the hero listens to his health to know whether he is
 * dead, and pays for skills with his mana. Enemies add an attack countdown, which is reset along
 * with the rest.
 */
#include "battle/combat/heroes/battle_hero.h"

#include <utility>

#include "base/format.h"
#include "battle/combat/skills/battle_context.h"
#include "battle/combat/skills/targets_dto.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/core/commands_gatherer.h"

namespace Brannick::Core::Battle {

template <typename Interface>
BattleHeroBase<Interface>::BattleHeroBase(Battle::CommandsGatherer& commandsGatherer,
                                          IRandom& random, const BattleHeroData& data)
    : _commandsGatherer(commandsGatherer),
      _random(random),
      _heroColor(data.HeroColor),
      _heroClass(data.HeroClass),
      _positionForSkills(data.PositionForSkills),
      _skill(data.Skill),
      _skillsResists(data.SkillsResists),
      _statusesManager(*this),
      _health(*this, data.Health),
      _attackPower(*this, data.AttackPower),
      _defensePower(*this, data.DefensePower),
      _mana(*this, static_cast<float>(data.MaxMana)),
      _criticalChance(*this, data.CriticalChance),
      _accuracy(*this, data.Accuracy) {
  // Keeps `_isDied` in step with the health, including when Reset refills it.
  _health.OnChange().Add(Handler<>::Of<&BattleHeroBase::OnChangedHealth>(this));
}

// GameConfig must have been set by AddAdditionalData. A hero without a skill still loses his mana
// and gets true.
template <typename Interface>
bool BattleHeroBase<Interface>::UseSkill(HeroSpan playerHeroes, EnemySpan enemyHeroes,
                                         BattleGrid& grid) {
  if (!_mana.CanUseSkill() || _isDied) return false;
  const Ref<CommandList> commands = CommandList::New();
  _mana.ChangeManaValue(-_mana.CurrentValue(), *commands, this, true);
  // Added before the skill is applied, so that the log shows the loss of mana ahead of the skill's
  // effects.
  GameConfig().CommandsGatherer().AddCommands(*commands);
  if (_skill) {
    const BattleContext context(this, playerHeroes, enemyHeroes, grid);
    SkillTargetsList targets = _skill->GetTargets(this, playerHeroes, enemyHeroes, grid);
    _skill->ApplySkill(context, targets, false, nullptr);
  }
  return true;
}

template <typename Interface>
void BattleHeroBase<Interface>::Reset() {
  _statusesManager.Reset();
  _health.Reset();
  _attackPower.Reset();
  _defensePower.Reset();
  _mana.Reset();
  _criticalChance.Reset();
  _accuracy.Reset();
}

template <typename Interface>
std::string BattleHeroBase<Interface>::ToString() const {
  return Base::Format("{0} HeroClass:{1} HeroColor:{2}", this->Class().name, _heroClass,
                      _heroColor);
}

// The member functions are defined in this file, so other files can link only to the versions
// instantiated here. Another interface would need its own line.
template class BattleHeroBase<IBattleHero>;
template class BattleHeroBase<IBattleEnemyHero>;

// `enemyData` has been moved from when `_attackRate` is built, so the rates are read from `_data`.
BattleEnemyHero::BattleEnemyHero(Battle::CommandsGatherer& commandsGatherer, IRandom& random,
                                 const BattleHeroData& data, BattleEnemyHeroData enemyData)
    : Described(commandsGatherer, random, data),
      _data(std::move(enemyData)),
      _attackRate(*this, _data.FirstAttackRate, _data.AttackRate) {}

// The countdown goes back to the turns before the first attack, not to those between later ones.
void BattleEnemyHero::Reset() {
  BattleHeroBase::Reset();
  _attackRate.Reset();
}

}  // namespace Brannick::Core::Battle
