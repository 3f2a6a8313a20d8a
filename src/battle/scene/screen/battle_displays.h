#pragma once

#include "app/contract/scene_object.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/scene/screen/battle_part.h"
#include "platform/scene/handle.h"
#include "platform/ui/graphic.h"

namespace Brannick::Ui {
class TextSetter;
}

namespace Brannick::BattleScene {

// Sky, hills and meadow behind the enemies.
class BattleScenery : public Platform::Graphic {
 public:
  void Draw(Platform::Drawing& drawing) const override;
};

// The button that begins the fight with the team as it is.
class FightButton : public SceneObject, public IBattlePart {
 public:
  void PreBattleInit(BattleScene::VanticGameController& controller) override;
  void Init(BattleScene::VanticGameController& controller) override;
  void StartFight();
  void Describe(Platform::Fields& fields) override;

 private:
  // At run time.
  BattleScene::VanticGameController* _controller = nullptr;
  bool _isStarting = false;
};

}  // namespace Brannick::BattleScene
