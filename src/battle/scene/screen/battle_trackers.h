#pragma once

#include "app/contract/scene_object.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/hero_commands.h"
#include "battle/scene/screen/battle_part.h"

namespace Brannick::Setup {
struct SkillUsedData;
}

// They count, while the records are played, what the report at the end of a battle tells.
namespace Brannick::BattleScene {

// Who died, in which order and wave.
class VanticDeathsTracker : public SceneObject, public IBattlePart {
 public:
  void Init(BattleScene::VanticGameController& controller) override;

 private:
  bool OnWaveChanged(const Battle::CommandChangeWave& command);
  bool OnHeroDied(const Battle::CommandHeroDie& command);

  // At run time.
  BattleScene::VanticGameController* _controller = nullptr;
  int64_t _currentWave = 1;
  uint16_t _nextKillOrder = 1;
};

// How often each hero of the player used his skill, and the damage that it did.
class VanticSkillUsedTracker : public SceneObject, public IBattlePart {
 public:
  void Init(BattleScene::VanticGameController& controller) override;

 private:
  bool OnSkillUse(const Battle::CommandUseSkill& command);
  bool OnChangeHealth(const Battle::CommandChangeHealth& command);
  // Null for whoever isn't one of the player's heroes.
  Setup::SkillUsedData* DataOf(Battle::ISkillCaster* caster) const;

  // At run time.
  BattleScene::VanticGameController* _controller = nullptr;
};

// How auto battle was used. The choice is there again in the next battle.
class VanticAutoBattleUsageTracker : public SceneObject, public IBattlePart {
 public:
  void Init(BattleScene::VanticGameController& controller) override;

 private:
  bool OnAutoBattleStateChanged(const Battle::CommandSetAutoBattle& command);

  // At run time.
  BattleScene::VanticGameController* _controller = nullptr;
};

}  // namespace Brannick::BattleScene
