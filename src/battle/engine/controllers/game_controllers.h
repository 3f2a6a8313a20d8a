#pragma once

#include <cstdint>

#include "battle/engine/controllers/battle_statistics.h"
#include "battle/engine/controllers/game_controller.h"
#include "battle/engine/controllers/sudden_death.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

class GameConfigGoals;
struct ItemRemovedEventArgs;

// Plays the actions of the player and the turns that follow them.
class GameControllerBase : public IGameController {
 public:
  GameControllerBase(const GameControllerBase&) = delete;
  GameControllerBase& operator=(const GameControllerBase&) = delete;

  IGameConfig& GameConfig() const final { return _gameConfig; }
  bool IsGameEnded() const final { return _isGameEnded; }
  Battle::DestroyItemsTracker& DestroyItemsTracker() final { return _destroyItemsTracker; }
  Battle::RevivesTracker& RevivesTracker() final { return _revivesTracker; }

  Ref<CommandList> OnPlayerDecision() final;
  Ref<CommandList> ApplyPlayerMoveOnGrid(Point2Int point) final;
  Ref<CommandList> UseHeroSkill(IBattleHero& hero, bool& skillUsed) final;
  Ref<CommandList> UseBattleConsumableItem(IBattleConsumableItem& item,
                                           SkillTargetsList& targets) final;
  Ref<CommandList> ReviveAll(float percentOfHealth) override;
  // Ends the battle without a result.
  void Abort() { _isGameEnded = true; }

 protected:
  explicit GameControllerBase(IGameConfig& gameConfig);
  ~GameControllerBase();

  virtual Ref<CommandList> OnTurn();
  virtual bool IsWin() const = 0;
  virtual bool IsLose() const = 0;
  // Called whenever enemies may have died.
  virtual void CountDeaths() {}

  ICommandsGatherer& Gatherer() const;

 private:
  // What every action but a tap begins with.
  void StartAction();
  // From the end of the player's move to its next one; false when the battle ended.
  bool PlayTurn();
  void ProcessDamageForEnemies();
  void PlayEnemiesTurn();
  // Ends the battle or brings the next wave, when it is time.
  bool CheckIfGameEnded();
  // What every action that the battle goes on after ends with.
  void EndAction();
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
