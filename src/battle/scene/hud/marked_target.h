#pragma once

#include "app/contract/scene_object.h"
#include "battle/scene/screen/battle_part.h"
#include "platform/scene/game_object.h"
#include "platform/scene/handle.h"
#include "platform/ui/rect_transform.h"

namespace Brannick::BattleScene {

// The enemy that the player's heroes prefer as a target, and the mark on it.
class VanticMarkedTarget : public SceneObject, public IBattlePart {
 public:
  void PreBattleInit(BattleScene::VanticGameController& controller) override { Init(controller); }
  void Init(BattleScene::VanticGameController& controller) override;
  void ReturnToPool() override;

  // Removes the mark if the enemy is already marked.
  void SetTarget(VanticBattleHero& view);
  bool IsCurrentTarget(const VanticBattleHero& view) const;
  Platform::GameObject& Mark() const { return *_markGameObject; }

  void OnLateUpdate() override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::GameObject> _markGameObject;

  // Set at run time, not by layouts.
  Battle::MarkedTarget* _markedTarget = nullptr;
  Platform::Handle<VanticBattleHero> _view;
};

}  // namespace Brannick::BattleScene
