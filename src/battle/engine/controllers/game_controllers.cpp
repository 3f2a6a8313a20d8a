#include "battle/engine/controllers/game_controllers.h"

#include <algorithm>
#include <limits>

#include "base/rounding.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/heroes/hero.h"
#include "battle/combat/skills/skill_targets.h"
#include "battle/combat/skills/triggers.h"
#include "battle/engine/controllers/auto_battle.h"
#include "battle/engine/controllers/battle_moves.h"
#include "battle/engine/controllers/consumables.h"
#include "battle/engine/controllers/enemies_turn.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_configs.h"
#include "battle/engine/controllers/goals.h"
#include "battle/engine/controllers/grid_commands_processor.h"
#include "battle/engine/controllers/statuses_processors.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/hero_commands.h"
#include "battle/engine/core/item_commands.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/grid_controller.h"

namespace Brannick::Core::Battle {

GameControllerBase::GameControllerBase(IGameConfig& gameConfig)
    : _gameConfig(gameConfig), _suddenDeathController(gameConfig) {
  _gameConfig.GridController().Grid().ItemRemoved().Add(
      Handler<ItemRemovedEventArgs>::Of<&GameControllerBase::OnItemRemoved>(this));
}

GameControllerBase::~GameControllerBase() {
  _gameConfig.GridController().Grid().ItemRemoved().Remove(
      Handler<ItemRemovedEventArgs>::Of<&GameControllerBase::OnItemRemoved>(this));
}

CommandsGatherer& GameControllerBase::Gatherer() const {
  return _gameConfig.CommandsGatherer();
}

Ref<CommandList> GameControllerBase::OnPlayerDecision() {
  IAutoBattleController* const autoBattle =
      _gameConfig.AutoBattleManager().GetAutoBattleController();
  return autoBattle ? autoBattle->PlayAutoAttack(*this) : CommandList::New();
}

Ref<CommandList> GameControllerBase::ApplyPlayerMoveOnGrid(Point2Int point) {
  _gameConfig.BattleMovesRecorder().AddMove(GridClick{point});
  if (_isGameEnded) return CommandList::New();
  _gameConfig.TriggersManager().OnActionStart();
  _gameConfig.GridController().ApplyPlayerMove(point);
  const bool isWrongClick = std::ranges::any_of(
      Gatherer().Commands(),
      [](const Ref<ICommand>& command) { return command->Is<CommandWrongClickOnGrid>(); });
  return isWrongClick ? Gatherer().GetCommands() : OnTurn();
}

Ref<CommandList> GameControllerBase::OnTurn() {
  if (PlayTurn()) Gatherer().Record<CommandLast>();
  return Gatherer().GetCommands();
}

bool GameControllerBase::PlayTurn() {
  PlayerHeroesStatusesProcessor& statuses = _gameConfig.PlayerHeroesStatusesProcessor();
  ProcessDamageForEnemies();
  statuses.ProcessPlayerHeroesStatusesOnTurnEnd();
  if (CheckIfGameEnded()) return false;
  PlayEnemiesTurn();
  if (CheckIfGameEnded()) return false;
  statuses.ProcessPlayerHeroesStatusesOnTurnBegin();
  return true;
}

void GameControllerBase::ProcessDamageForEnemies() {
  _gameConfig.GridCommandsProcessor().ProcessCommandsFromGrid();
  CountDeaths();
}

void GameControllerBase::PlayEnemiesTurn() {
  EnemiesStatusesProcessor& statuses = _gameConfig.EnemiesStatusesProcessor();
  statuses.ProcessEnemiesStatuesOnTurnBegin();
  const EnemyList enemiesThatUsedSkill =
      _gameConfig.EnemiesAbilityProcessor().TryUseEnemiesAbility();
  _gameConfig.EnemiesAbilityProcessor().AddMana(enemiesThatUsedSkill);
  _gameConfig.EnemiesAttackProcessor().TryEnemiesAttack(enemiesThatUsedSkill);
  _suddenDeathController.OnTurn();
  statuses.ProcessEnemiesStatuesOnTurnEnd();
}

bool GameControllerBase::CheckIfGameEnded() {
  CountDeaths();
  if (IsWin()) {
    Win();
    return true;
  }
  ActivateNextWave();
  if (!IsLose()) return false;
  Lose();
  return true;
}

void GameControllerBase::Win() {
  _isGameEnded = true;
  Gatherer().Record<CommandWin>();
  Gatherer().Record<CommandLast>();
}

void GameControllerBase::Lose() {
  _isGameEnded = true;
  Gatherer().Record<CommandLose>();
  Gatherer().Record<CommandLast>();
}

void GameControllerBase::ActivateNextWave() {
  IEnemiesWaves& waves = _gameConfig.EnemiesWaves();
  if (!waves.CanActivateNextWave() || !waves.CurrentWave().IsCleared()) return;
  DestroyObstacles();
  waves.ActivateNextWave();
  Gatherer().Record<CommandChangeWave>(waves.CurrentWaveNumber(), waves.MaxWaveNumber(),
                                       &waves.CurrentWave());
}

void GameControllerBase::DestroyObstacles() {
  for (IBattleEnemyHero* const enemy : _gameConfig.EnemiesWaves().CurrentWave().GetAliveHeroes()) {
    if (enemy->IsObstacle()) Gatherer().Record<CommandHeroDie>(enemy);
  }
}

void GameControllerBase::StartAction() {
  _gameConfig.TriggersManager().OnActionStart();
  Gatherer().Clear();
}

Ref<CommandList> GameControllerBase::UseHeroSkill(IBattleHero& hero, bool& skillUsed) {
  const HeroSpan playerHeroes = _gameConfig.BattlePlayerHeroes().Heroes();
  const EnemySpan enemies = _gameConfig.EnemiesWaves().CurrentWave().Heroes();
  _gameConfig.BattleMovesRecorder().AddMove(
      SkillUse(&hero, playerHeroes, _gameConfig.EnemyMarkedTarget().GetTarget(), enemies));
  StartAction();
  skillUsed = false;
  const bool isPlayerHero = std::ranges::find(playerHeroes, &hero) != playerHeroes.end();
  if (!_isGameEnded && isPlayerHero) {
    skillUsed = hero.UseSkill(playerHeroes, enemies, _gameConfig.GridController().Grid());
    if (skillUsed) ProcessDamageForEnemies();
    CheckIfGameEnded();
    Gatherer().Record<CommandLast>();
  }
  return Gatherer().GetCommands();
}

Ref<CommandList> GameControllerBase::UseBattleConsumableItem(BattleConsumableItem& item,
                                                             SkillTargetsList& targets) {
  const BattleConsumablesInfo& consumables = _gameConfig.BattleConsumablesInfo();
  const HeroSpan playerHeroes = _gameConfig.BattlePlayerHeroes().Heroes();
  const EnemySpan enemies = _gameConfig.EnemiesWaves().CurrentWave().Heroes();
  BattleGrid& grid = _gameConfig.GridController().Grid();
  _gameConfig.BattleMovesRecorder().AddMove(ConsumableUse(
      &item, consumables.Items(), targets, playerHeroes, enemies, grid.GetAllSlots()));
  StartAction();
  BattleConsumableInfo* const info = _isGameEnded ? nullptr : consumables.GetInfo(&item);
  if (info && info->UseConsumable(targets, playerHeroes, enemies, grid)) {
    ProcessDamageForEnemies();
    CheckIfGameEnded();
    Gatherer().Record<CommandLast>();
  }
  return Gatherer().GetCommands();
}

Ref<CommandList> GameControllerBase::ReviveAll(float percentOfHealth) {
  ReviveAllInternal(percentOfHealth);
  return Gatherer().GetCommands();
}

void GameControllerBase::ReviveAllInternal(float percentOfHealth) {
  _gameConfig.BattleMovesRecorder().AddMove(Battle::ReviveAll{percentOfHealth});
  _isGameEnded = false;
  StartAction();
  _revivesTracker.Increment();
  for (IBattleHero* const hero : _gameConfig.BattlePlayerHeroes().Heroes()) {
    const float health = percentOfHealth / 100 * static_cast<float>(hero->Health().MaxValue());
    hero->Health().Change(Base::TowardZero<std::int64_t>(health), ChangeHealthType::Heal, this);
  }
}

void GameControllerBase::OnItemRemoved(ItemRemovedEventArgs arguments) {
  _destroyItemsTracker.DestroyedItem(*arguments.RemovedItem);
}

bool GameControllerNormal::IsWin() const {
  const IEnemiesWaves& waves = GameConfig().EnemiesWaves();
  return !waves.CanActivateNextWave() && waves.CurrentWave().IsCleared();
}

bool GameControllerNormal::IsLose() const {
  return GameConfig().BattlePlayerHeroes().IsAllDied();
}

GameControllerGoals::GameControllerGoals(GameConfigGoals& gameConfig, std::int32_t addMovesOnTry)
    : GameControllerBase(gameConfig), _gameConfig(gameConfig), _addMovesOnTry(addMovesOnTry) {
  _gameConfig.GridController().Grid().ItemRemoved().Add(
      Handler<ItemRemovedEventArgs>::Of<&GameControllerGoals::OnItemRemoved>(this));
}

GameControllerGoals::~GameControllerGoals() {
  _gameConfig.GridController().Grid().ItemRemoved().Remove(
      Handler<ItemRemovedEventArgs>::Of<&GameControllerGoals::OnItemRemoved>(this));
}

Ref<CommandList> GameControllerGoals::OnTurn() {
  ChangeLeftMoves(std::max<std::int64_t>(_gameConfig.LeftMoves() - 1, 0));
  return GameControllerBase::OnTurn();
}

void GameControllerGoals::CountDeaths() {
  _gameConfig.Goals().DecreaseGoals(Gatherer());
}

bool GameControllerGoals::IsWin() const {
  const IEnemiesWaves& waves = _gameConfig.EnemiesWaves();
  const bool isReached = _gameConfig.LeftMoves() >= 0 && AreGoalsReached();
  const bool isLooping = waves.MaxWaveNumber() == std::numeric_limits<std::int32_t>::max();
  if (isReached && isLooping) return true;
  // A wave without enemies doesn't count as beaten, so only the goals can win the battle.
  const EnemiesWave& wave = waves.CurrentWave();
  const bool isBeaten = !wave.Heroes().empty() && wave.IsCleared();
  return !waves.CanActivateNextWave() && (isReached || isBeaten);
}

bool GameControllerGoals::IsLose() const {
  return _gameConfig.BattlePlayerHeroes().IsAllDied() ||
         (_gameConfig.LeftMoves() <= 0 && !AreGoalsReached());
}

bool GameControllerGoals::AreGoalsReached() const {
  return _gameConfig.Goals().HasGoals() && _gameConfig.Goals().AreGoalsReached();
}

Ref<CommandList> GameControllerGoals::ReviveAll(float percentOfHealth) {
  GameControllerBase::ReviveAll(percentOfHealth);
  ChangeLeftMoves(_addMovesOnTry);
  return Gatherer().GetCommands();
}

void GameControllerGoals::ChangeLeftMoves(std::int64_t leftMoves) {
  _gameConfig.SetLeftMoves(leftMoves);
  Gatherer().Record<CommandChangeLeftMoves>(leftMoves);
}

void GameControllerGoals::OnItemRemoved(ItemRemovedEventArgs arguments) {
  _gameConfig.Goals().DecreaseGoalsWithItemRemoved(Gatherer(), *arguments.RemovedItem);
}

}  // namespace Brannick::Core::Battle
