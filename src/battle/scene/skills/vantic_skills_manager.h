#pragma once

#include "app/contract/scene_object.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/scene/screen/battle_part.h"

namespace Brannick::BattleScene {

// Shows the use of skills: each effect flies from the caster to its targets, and what it does comes
// when it arrives.
class VanticSkillsManager : public SceneObject, public IBattlePart {
 public:
  void Init(BattleScene::VanticGameController& controller) override;
  void ReturnToPool() override;
  // So that the next skill doesn't wait behind the animation of the last one.
  void ConfirmLastSkillUse();
  // Also of those that nobody waits for any more.
  bool IsPlayingSkills() const { return _playing > 0; }

 private:
  bool UseSkill(const Battle::CommandUseSkill& command);
  Platform::Routine PlaySkill(Battle::Ref<const Battle::CommandUseSkill> command, bool isInternal);

  // At run time.
  BattleScene::VanticGameController* _controller = nullptr;
  const Battle::CommandUseSkill* _awaited = nullptr;  // the queue waits for its end
  int _playing = 0;
};

}  // namespace Brannick::BattleScene
