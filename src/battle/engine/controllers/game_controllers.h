#pragma once

#include <cstdint>

#include "battle/engine/controllers/battle_statistics.h"
#include "battle/engine/controllers/sudden_death.h"
#include "battle/engine/core/forward.h"
#include "battle/engine/core/point2int.h"

namespace Brannick::Core::Battle {

class GameConfigGoals;
struct ItemRemovedEventArgs;

// The one door through which the player's actions enter a battle. Each answers with the list of its
// records, those of the turn that follows among them.
class GameControllerBase {
 public:
  GameControllerBase(const GameControllerBase&) = delete;
  GameControllerBase& operator=(const GameControllerBase&) = delete;

  IGameConfig& GameConfig() const { return _gameConfig; }
  bool IsGameEnded() const { return _isGameEnded; }
  Battle::DestroyItemsTracker& DestroyItemsTracker() { return _destroyItemsTracker; }
  Battle::RevivesTracker& RevivesTracker() { return _revivesTracker; }

  // The move of auto battle, if it is on.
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
  // After the move's damage, and before each look whether the battle has ended.
  virtual void CountDeaths() {}

  CommandsGatherer& Gatherer() const;

 private:
  // What every action but a tap begins with.
  void StartAction();
  // From the end of the player's move to its next one; false when the battle ended.
  bool PlayTurn();
  void ProcessDamageForEnemies();
  void PlayEnemiesTurn();
  // Ends the battle or brings the next wave, when it is time.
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

// Won when the last wave is cleared.
class GameControllerNormal final : public GameControllerBase {
 public:
  explicit GameControllerNormal(IGameConfig& gameConfig) : GameControllerBase(gameConfig) {}

 private:
  bool IsWin() const override;
  bool IsLose() const override;
};

// Won when the goals are reached before the moves run out.
class GameControllerGoals final : public GameControllerBase {
 public:
  // A revive gives so many moves.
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
