#pragma once

#include <cstdint>

#include "battle/engine/controllers/battle_statistics.h"
#include "battle/engine/controllers/sudden_death.h"
#include "battle/engine/core/forward.h"
#include "battle/engine/core/point2int.h"

namespace Brannick::Core::Battle {

class GameConfigGoals;
struct ItemRemovedEventArgs;

// The entry point for the player's actions in a battle. Each action returns a list of everything
// that it caused, such as the enemies' turn after a tap.
class GameControllerBase {
 public:
  GameControllerBase(const GameControllerBase&) = delete;
  GameControllerBase& operator=(const GameControllerBase&) = delete;

  IGameConfig& GameConfig() const { return _gameConfig; }
  bool IsGameEnded() const { return _isGameEnded; }
  Battle::DestroyItemsTracker& DestroyItemsTracker() { return _destroyItemsTracker; }
  Battle::RevivesTracker& RevivesTracker() { return _revivesTracker; }

  // Lets auto battle make its move. Does nothing while auto battle is off.
  Ref<CommandList> OnPlayerDecision();
  Ref<CommandList> ApplyPlayerMoveOnGrid(Point2Int point);
  Ref<CommandList> UseHeroSkill(IBattleHero& hero, bool& skillUsed);
  Ref<CommandList> UseBattleConsumableItem(BattleConsumableItem& item, SkillTargetsList& targets);
  virtual Ref<CommandList> ReviveAll(float percentOfHealth);
  // Ends the battle without a result.
  void Abort() { _isGameEnded = true; }

 protected:
  explicit GameControllerBase(IGameConfig& gameConfig);
  ~GameControllerBase();

  virtual Ref<CommandList> OnTurn();
  virtual bool IsWin() const = 0;
  virtual bool IsLose() const = 0;
  // Called after the move's damage and before each check whether the battle has ended.
  virtual void CountDeaths() {}

  CommandsGatherer& Gatherer() const;

 private:
  // The first step of every action except a tap.
  void StartAction();
  // Plays the rest of the turn after the player's move, such as the attacks of both sides. Returns
  // false if the battle ended.
  bool PlayTurn();
  void ProcessDamageForEnemies();
  void PlayEnemiesTurn();
  // Ends the battle if it is won or lost, and returns whether it did. Also brings in the next wave
  // once the current one is cleared.
  bool CheckIfGameEnded();
  void Win();
  void Lose();
  void ActivateNextWave();
  void DestroyObstacles();
  void ReviveAllInternal(float percentOfHealth);
  void OnItemRemoved(ItemRemovedEventArgs arguments);

  IGameConfig& _gameConfig;
  bool _isGameEnded = false;
  Battle::DestroyItemsTracker _destroyItemsTracker;
  Battle::RevivesTracker _revivesTracker;
  SuddenDeathController _suddenDeathController;
};

// Controls a battle that is won when the last wave is cleared.
class GameControllerNormal final : public GameControllerBase {
 public:
  explicit GameControllerNormal(IGameConfig& gameConfig) : GameControllerBase(gameConfig) {}

 private:
  bool IsWin() const override;
  bool IsLose() const override;
};

// Controls a battle with goals, which the player must reach before the moves run out. If the waves
// don't repeat, the battle can't be won before the last wave, and clearing that wave wins it, too.
class GameControllerGoals final : public GameControllerBase {
 public:
  // After a revive the player has `addMovesOnTry` moves.
  GameControllerGoals(GameConfigGoals& gameConfig, std::int32_t addMovesOnTry);
  ~GameControllerGoals();

  Ref<CommandList> ReviveAll(float percentOfHealth) override;

 private:
  Ref<CommandList> OnTurn() override;
  bool IsWin() const override;
  bool IsLose() const override;
  void CountDeaths() override;

  bool AreGoalsReached() const;
  void ChangeLeftMoves(std::int64_t leftMoves);
  void OnItemRemoved(ItemRemovedEventArgs arguments);

  GameConfigGoals& _gameConfig;
  std::int32_t _addMovesOnTry;
};

}  // namespace Brannick::Core::Battle
