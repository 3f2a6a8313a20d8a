#pragma once

#include "app/contract/scene_object.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/scene/forward.h"

namespace Brannick::BattleScene {

// Shows the use of skills: each effect flies from the caster to its targets, and what it does comes
// when it arrives.
class VanticSkillsManager : public SceneObject {
 public:
  void Init(BattleScene::VanticGameController& controller);

 private:
  bool UseSkill(const Battle::CommandUseSkill& command);
  Platform::Routine PlaySkill(Battle::Ref<const Battle::CommandUseSkill> command, bool isInternal);

  // At run time.
  BattleScene::VanticGameController* _controller = nullptr;
};

}  // namespace Brannick::BattleScene
