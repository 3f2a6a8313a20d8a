#pragma once

#include "app/contract/scene_object.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/hero_commands.h"
#include "battle/scene/screen/battle_part.h"
#include "platform/scene/handle.h"
#include "platform/ui/graphic.h"

namespace Platform {
class CanvasGroup;
class Label;
}  // namespace Platform
namespace Brannick::Ui {
class MultiSwitch;
class TextSetter;
}  // namespace Brannick::Ui

namespace Brannick::BattleScene {

class DisplayHeroSkillEffect;

// The edges of the screen turn red while the player's team has little health left.
class VanticVignette : public Platform::Graphic, public IBattlePart {
 public:
  VanticVignette() { SetRayCastTarget(false); }

  void PreBattleInit(BattleScene::VanticGameController& controller) override { Init(controller); }
  void Init(BattleScene::VanticGameController& controller) override;
  void ReturnToPool() override { Fade(false, 0); }
  void Draw(Platform::Drawing& drawing) const override;
  void Describe(Platform::Fields& fields) override;

 private:
  bool OnChangeHealth(const Battle::CommandChangeHealth& command);
  void Fade(bool isShown, float seconds);

  float _vignettePercent = 0.25F;

  // At run time.
  BattleScene::VanticGameController* _controller = nullptr;
  bool _isShown = false;
};

// Who of the player's heroes uses his skill, and its name.
class VanticUsedSkillAnimation : public SceneObject, public IBattlePart {
 public:
  void ReturnToPool() override;
  void OnSkillUsed(VanticBattleHero& hero) override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Routine Show();

  Platform::Handle<Platform::Label> _skillName;
  Platform::Handle<Platform::CanvasGroup> _banner;
  Platform::Handle<DisplayHeroSkillEffect> _hero;
};

// Whom the player fights in the arena.
class VanticPvPDefendersDescription : public SceneObject, public IBattlePart {
 public:
  void PreBattleInit(BattleScene::VanticGameController& controller) override { Init(controller); }
  void Init(BattleScene::VanticGameController& controller) override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Label> _opponentTeamNameLabel;
  Platform::Handle<Ui::TextSetter> _opponentTeamPowerLabel;
  Platform::Handle<Ui::MultiSwitch> _visibilitySwitch;
  std::string _powerIconName = "Might";
};

// For developers: how many moves the rules have counted.
class DebugMovesCounter : public SceneObject, public IBattlePart {
 public:
  void Init(BattleScene::VanticGameController& controller) override;
  void Describe(Platform::Fields& fields) override;

 private:
  void ShowIfWanted() const;
  bool MovesCounterChanged(const Battle::CommandChangeMovesCounter& command);

  Platform::Handle<Platform::GameObject> _root;
  Platform::Handle<Platform::Label> _movesCountText;
};

// For developers: which colours the board of a ghost tower can have.
class DebugPossibleColors : public SceneObject, public IBattlePart {
 public:
  void PreBattleInit(BattleScene::VanticGameController& controller) override;
  void Init(BattleScene::VanticGameController& /*controller*/) override { Hide(); }
  void ReturnToPool() override { Hide(); }
  void Describe(Platform::Fields& fields) override;

 private:
  void Hide() const;

  Platform::Handle<Platform::Label> _text;
};

}  // namespace Brannick::BattleScene
