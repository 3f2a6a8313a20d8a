#include "battle/engine/controllers/sudden_death.h"

#include "battle/combat/heroes/hero.h"
#include "battle/combat/skills/battle_context.h"
#include "battle/combat/skills/grid_behaviours.h"
#include "battle/combat/skills/skill.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/core/commands_gatherer.h"

namespace Brannick::Core::Battle {

namespace {

Ref<SkillTargetsBase> GetSkillTargets(const SuddenDeathData& data) {
  if (data.TargetAllies && data.TargetEnemies) return New<AllHeroes>();
  if (data.TargetAllies) return New<AllAllies>();
  return New<AllEnemies>();
}

}  // namespace

SuddenDeathController::SuddenDeathController(IGameConfig& config) : _config(config) {
  const SuddenDeathData* const data = config.SuddenDeathData();
  if (!data) return;
  _turnsLeft = data->TurnsToWait;
  _skill = CreateSuddenDeathSkill(*data);
}

Ref<ISkill> SuddenDeathController::CreateSuddenDeathSkill(const SuddenDeathData& data) const {
  const auto behaviour =
      New<StartSuddenDeathBehaviour>(data.AttackChangePercentBase, data.AttackChangePercentPerTurn);
  const auto effect = New<SkillEffect>(GetSkillTargets(data), behaviour, false);
  const auto chain = New<EffectsChain>(New<Conditions>(), List<Ref<SkillEffect>>{effect});
  return New<Skill>(_config.GridController(), List<Ref<EffectsChain>>{chain});
}

bool SuddenDeathController::OnTurn() {
  if (_suddenDeathStarted) {
    AddSuddenDeathCommand();
    return false;
  }
  if (_turnsLeft <= 0 || --_turnsLeft > 0) return false;
  StartSuddenDeath();
  return true;
}

void SuddenDeathController::StartSuddenDeath() {
  _suddenDeathStarted = true;
  const BattleContext context(_config, this);
  SkillTargetsList targets =
      _skill->GetTargets(this, context.PlayerHeroes(), context.EnemyHeroes(), context.Grid());
  _skill->ApplySkill(context, targets, false, nullptr);
  AddSuddenDeathCommand();
}

void SuddenDeathController::AddSuddenDeathCommand() {
  const SuddenDeathData& data = *_config.SuddenDeathData();
  _config.CommandsGatherer().Record<CommandSuddenDeath>(data.TargetAllies, data.TargetEnemies);
}

}  // namespace Brannick::Core::Battle
