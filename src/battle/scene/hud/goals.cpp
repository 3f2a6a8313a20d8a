#include <algorithm>

#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/goals.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/grid/item.h"
#include "battle/scene/heroes/vantic_battle_hero.h"
#include "battle/scene/items/item_picture.h"
#include "battle/scene/screen/battle_part.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "data/root/local_data_manager.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/scene/handle.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/animations/bump_behaviour.h"
#include "ui/toolkit/pools/pooled_views.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::BattleScene {
namespace {

// Shows one goal: what the player has to destroy, and how many are left. Developers also see the
// goal's internal name.
class VanticGoal : public SceneObject {
 public:
  void Init(BattleScene::VanticGameController& controller, Battle::Goal& goal);
  void Clear();
  void Describe(Platform::Fields& fields) override;

 private:
  bool ChangeGoal(const Battle::CommandChangeGoal& command);
  void ShowValue() const;
  static std::string NameOf(const Battle::Goal& goal);

  Platform::Handle<VanticItemPicture> _goalImage;
  Platform::Handle<Platform::GameObject> _enemyGoal;
  Platform::Handle<Platform::Label> _goalValue;
  Platform::Handle<Platform::Label> _goalName;
  Platform::Handle<Ui::MultiSwitch> _goalReachedSwitch;
  Platform::Handle<Ui::BumpBehaviour> _bump;

  // Set at run time, not by layouts.
  Platform::Handle<BattleScene::VanticGameController> _controller;
  Battle::Goal* _goal = nullptr;
  int64_t _value = 0;
};

// Shows the goals of a battle, if it has any.
class VanticGoals : public SceneObject, public IBattlePart {
 public:
  void PreBattleInit(BattleScene::VanticGameController& controller) override { Init(controller); }
  void Init(BattleScene::VanticGameController& controller) override;
  void ReturnToPool() override { Hide(); }
  void Hide();
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::GameObject> _root;
  Platform::Handle<Platform::RectTransform> _goalsContainer;

  // Set at run time, not by layouts.
  Ui::PooledViews<VanticGoal> _goals;
};

// Shows how many moves are left to reach the goals.
class VanticMoves : public SceneObject, public IBattlePart {
 public:
  void PreBattleInit(BattleScene::VanticGameController& controller) override { Init(controller); }
  void Init(BattleScene::VanticGameController& controller) override;
  void ReturnToPool() override { Hide(); }
  void Hide();
  void Describe(Platform::Fields& fields) override;

 private:
  enum class TextColor : int32_t { Red, Yellow, Normal };
  bool ChangeLeftMoves(const Battle::CommandChangeLeftMoves& command);
  void Show(int64_t leftMoves) const;

  Platform::Handle<Platform::GameObject> _root;
  Platform::Handle<Platform::Label> _countText;
  Platform::Handle<Ui::MultiSwitch> _textColorSwitch;
  Platform::Handle<Ui::BumpBehaviour> _leftMovesAnimation;
  int _redTextOnMoves = 5;
  int _yellowTextOnMoves = 20;
};

const Platform::Registered<VanticGoal, VanticGoals, VanticMoves> registered;

constexpr int64_t kLastMoves = 5;  // the counter briefly grows when this many moves are left

}  // namespace

void VanticGoal::Init(BattleScene::VanticGameController& controller, Battle::Goal& goal) {
  _controller = &controller;
  _goal = &goal;
  _value = goal.Current();
  const bool isForItems = goal.IsItemGoal() && !goal.Items().empty();
  if (isForItems) _goalImage->SetLook(LookOf(*goal.Items().front()));
  _goalImage->Object().SetActive(isForItems);
  _enemyGoal->SetActive(!isForItems);
  _goalName->SetText(NameOf(goal));
  _goalName->Object().SetActive(Services().LocalData()->ShowDevInfo().Get());
  ShowValue();
  controller.VanticCommandsManager().Listen(this, &VanticGoal::ChangeGoal);
}

std::string VanticGoal::NameOf(const Battle::Goal& goal) {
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

// Called when the view goes back to its pool. From then on, it ignores what happens in the battle.
void VanticGoal::Clear() {
  if (!_controller) return;
  auto& commands = _controller->VanticCommandsManager();
  const CommandListener<Battle::CommandChangeGoal> listener(this, &VanticGoal::ChangeGoal);
  if (commands.IsListenerSubscribed<Battle::CommandChangeGoal>(listener)) {
    commands.RemoveListener<Battle::CommandChangeGoal>(listener);
  }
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
  for (Battle::Goal* const goal : config->Goals().GoalsList()) {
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
  fields(FIELDS(_root, _countText, _leftMovesAnimation, _redTextOnMoves, _yellowTextOnMoves,
                _textColorSwitch));
}

}  // namespace Brannick::BattleScene
