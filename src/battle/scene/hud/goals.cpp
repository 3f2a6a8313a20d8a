#include "battle/scene/hud/goals.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/goals.h"
#include "battle/engine/grid/item.h"
#include "battle/scene/heroes/vantic_battle_hero.h"
#include "battle/scene/items/item_picture.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "data/root/local_data_manager.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/animations/bump_behaviour.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::BattleScene {
namespace {

const Platform::Registered<VanticGoal, VanticGoals, VanticMoves> registered;

constexpr int64_t kLastMoves = 5;  // that are pointed out

}  // namespace

void VanticGoal::Init(BattleScene::VanticGameController& controller, Battle::IGoal& goal) {
  _controller = &controller;
  _goal = &goal;
  _value = goal.HowMany();
  const bool isForItems = goal.IsItemGoal() && !goal.Items().empty();
  if (isForItems) _goalImage->SetLook(LookOf(*goal.Items().front()));
  _goalImage->Object().SetActive(isForItems);
  _enemyGoal->SetActive(!isForItems);
  _goalName->SetText(NameOf(goal));
  _goalName->Object().SetActive(Services().LocalData()->ShowDevInfo().Get());
  ShowValue();
  controller.VanticCommandsManager().Listen(this, &VanticGoal::ChangeGoal);
}

std::string VanticGoal::NameOf(const Battle::IGoal& goal) {
  std::string name;
  if (goal.IsTypeGoal()) {
    for (const auto* const type : goal.Types())
      name.append(type->name).append(";");
  } else {
    for (const auto& item : goal.Items())
      name.append(item->GetItemStateAsString()).append(";");
  }
  return name;
}

void VanticGoal::Clear() {
  const CommandListener<Battle::CommandChangeGoal> listener(this, &VanticGoal::ChangeGoal);
  _controller->VanticCommandsManager().RemoveListener<Battle::CommandChangeGoal>(listener);
}

bool VanticGoal::ChangeGoal(const Battle::CommandChangeGoal& command) {
  if (command.Goal != _goal) return false;
  _value = std::max<int64_t>(_value - command.HowManyDecrease, 0);
  ShowValue();
  _bump->Bump();
  return false;
}

void VanticGoal::ShowValue() const {
  _goalValue->SetText("x" + std::to_string(_value));
  _goalReachedSwitch->SetState(_value == 0);
}

void VanticGoal::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_goalImage, _enemyGoal, _goalValue, _goalName, _goalReachedSwitch, _bump));
}

void VanticGoals::Init(BattleScene::VanticGameController& controller) {
  Hide();
  const auto* const config = controller.GameConfig().AsGoals();
  if (!config || !config->Goals().HasGoals()) return;
  _root->SetActive(true);
  _goals.SetPool(PoolOf(controller, "VanticGoal"));
  for (Battle::IGoal* const goal : config->Goals().GoalsList()) {
    if (auto* const view = _goals.Add(*_goalsContainer)) view->Init(controller, *goal);
  }
}

void VanticGoals::Hide() {
  _goals.SetPool(nullptr);
  _root->SetActive(false);
}

void VanticGoals::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_root, _goalsContainer));
}

void VanticMoves::Init(BattleScene::VanticGameController& controller) {
  const auto* const config = controller.GameConfig().AsGoals();
  _root->SetActive(config);
  if (!config) return;
  Show(config->LeftMoves());
  controller.VanticCommandsManager().Listen(this, &VanticMoves::ChangeLeftMoves);
}

void VanticMoves::Hide() {
  _root->SetActive(false);
}

bool VanticMoves::ChangeLeftMoves(const Battle::CommandChangeLeftMoves& command) {
  Show(command.LeftMoves);
  if (command.LeftMoves == kLastMoves) _leftMovesAnimation->Bump();
  return false;
}

void VanticMoves::Show(int64_t leftMoves) const {
  _countText->SetText(std::to_string(leftMoves));
  TextColor color = TextColor::Normal;
  if (leftMoves <= _yellowTextOnMoves) color = TextColor::Yellow;
  if (leftMoves <= _redTextOnMoves) color = TextColor::Red;
  _textColorSwitch->SetState(color);
}

void VanticMoves::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_root, _countText, _leftMovesAnimation, _redTextOnMoves, _yellowTextOnMoves));
  fields.SwitchOf(3, FIELDS(_textColorSwitch));
}

}  // namespace Brannick::BattleScene
