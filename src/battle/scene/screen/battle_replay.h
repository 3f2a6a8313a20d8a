#pragma once

#include "app/contract/scene_object.h"
#include "battle/engine/controllers/battle_moves.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/scene/screen/battle_part.h"
#include "platform/scene/handle.h"

namespace Brannick::BattleScene {

// For developers: repeats the stored moves of the last battle, one after another.
class BattleReplay : public SceneObject, public IBattlePart {
 public:
  void Init(BattleScene::VanticGameController& controller) override;
  void ReturnToPool() override;
  void PlayReplayIfCan();
  void Play(Battle::BattleMovesDTO moves);
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Routine PlayMoves(Battle::BattleMovesDTO moves);
  // Each of these routines makes one kind of move.
  Platform::Routine Play(Battle::GridClick move);
  Platform::Routine Play(Battle::SkillUse move);
  Platform::Routine Play(Battle::ConsumableUse move);
  Platform::Routine Play(Battle::ReviveAll move);
  Platform::Routine WaitForAnimations();

  Platform::Handle<Platform::GameObject> _blocker;  // blocks input during the replay
  float _delayBetweenMoves = 1;
  float _delayBeforeRevive = 1;
  float _delayOfTargets = 1;

  // Set at run time, not by layouts.
  BattleScene::VanticGameController* _controller = nullptr;
};

// Copies the log messages of the rules engine to the game's log.
class VanticBattleLogDebug : public SceneObject, public IBattlePart {
 public:
  void Init(BattleScene::VanticGameController& controller) override;

 private:
  bool OnCommandLog(const Battle::CommandLog& command);
};

}  // namespace Brannick::BattleScene
