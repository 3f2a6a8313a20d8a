#include "battle/scene/hud/marked_target.h"

#include "app/contract/sounds.h"
#include "battle/combat/skills/skill_targets.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/scene/heroes/vantic_battle_hero.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"

namespace Brannick::BattleScene {
namespace {

const Platform::Registered<VanticMarkedTarget> registered;

}  // namespace

void VanticMarkedTarget::Init(BattleScene::VanticGameController& controller) {
  _markedTarget = &controller.GameConfig().EnemyMarkedTarget();
  _markedTarget->SetTarget(nullptr);
  _markGameObject->SetActive(false);
}

void VanticMarkedTarget::ReturnToPool() {
  _markedTarget = nullptr;
  _view = nullptr;
  _markGameObject->SetActive(false);
}

void VanticMarkedTarget::SetTarget(VanticBattleHero& view) {
  if (!_markedTarget) return;
  const bool isMarked = !IsCurrentTarget(view);
  _markedTarget->SetTarget(isMarked ? &view.BattleHero() : nullptr);
  _view = isMarked ? &view : nullptr;
  _markGameObject->SetActive(isMarked);
  if (!isMarked) return;
  PlaySound(Sounds::TargetMarked);
  OnLateUpdate();
}

bool VanticMarkedTarget::IsCurrentTarget(const VanticBattleHero& view) const {
  return _markedTarget && _markedTarget->GetTarget() == &view.BattleHero();
}

// Keeps the mark on the enemy while it moves.
void VanticMarkedTarget::OnLateUpdate() {
  if (_view) _markGameObject->Transform().SetPosition(_view->MiddlePointTransform().Position());
}

void VanticMarkedTarget::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_markGameObject));
}

}  // namespace Brannick::BattleScene
