#pragma once

#include "app/contract/scene_object.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/scene/screen/battle_part.h"
#include "platform/scene/handle.h"
#include "ui/toolkit/pools/pooled_views.h"

namespace Platform {
class Label;
class RectTransform;
}  // namespace Platform
namespace Brannick::Ui {
class BumpBehaviour;
class MultiSwitch;
}  // namespace Brannick::Ui

namespace Brannick::BattleScene {

class VanticItemPicture;

// One goal: what it takes, and how often. Developers also read what the rules call it.
class VanticGoal : public SceneObject {
 public:
  void Init(BattleScene::VanticGameController& controller, Battle::IGoal& goal);
  void Clear();
  void Describe(Platform::Fields& fields) override;

 private:
  bool ChangeGoal(const Battle::CommandChangeGoal& command);
  void ShowValue() const;
  static std::string NameOf(const Battle::IGoal& goal);

  Platform::Handle<VanticItemPicture> _goalImage;
  Platform::Handle<Platform::GameObject> _enemyGoal;
  Platform::Handle<Platform::Label> _goalValue;
  Platform::Handle<Platform::Label> _goalName;
  Platform::Handle<Ui::MultiSwitch> _goalReachedSwitch;
  Platform::Handle<Ui::BumpBehaviour> _bump;

  // At run time.
  BattleScene::VanticGameController* _controller = nullptr;
  Battle::IGoal* _goal = nullptr;
  int64_t _value = 0;
};

// The goals of a battle that has any.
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

  // At run time.
  Ui::PooledViews<VanticGoal> _goals;
};

// The moves that are left for them.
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

}  // namespace Brannick::BattleScene
