/*
 * Small displays for the battle screen that work independently of each other. Two of them listen
 * to commands of the rules engine, for health and for counted moves, and take the new value from
 * the command itself. The banner for a used skill runs as a routine that a newer skill cuts short.
 * The texts for the arena and the ghost tower are set once from the configuration of the battle.
 * Set-up decides anew whether such a text is visible, so an object that is used again doesn't keep
 * the state of the battle before.
 */
#include <algorithm>

#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "base/text.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/hero_commands.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/grid_controller.h"
#include "battle/scene/players/player_hero.h"
#include "battle/scene/players/player_heroes.h"
#include "battle/scene/screen/battle_part.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "battle/scene/skills/display_hero_skill_effect.h"
#include "battle/setup/records/battle_game_config.h"
#include "data/root/local_data_manager.h"
#include "framework/core/kernel/code_statics.h"
#include "model/texts/string_formatter.h"
#include "platform/animation/tweens.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/picture/drawing.h"
#include "platform/scene/handle.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/graphic.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::BattleScene {
namespace {

// The edges of the screen turn red while the player's team has little health left.
class VanticVignette : public Platform::Graphic, public IBattlePart {
 public:
  // The picture lies over the battle, so it must not catch touches meant for what is beneath.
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

  // Set at run time, not by layouts.
  BattleScene::VanticGameController* _controller = nullptr;
  // The state that the last fade leads to; the alpha may still be on its way there.
  bool _isShown = false;
};

// Shows which of the player's heroes uses his skill, and the name of the skill.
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

// Shows the name and power of the opponent's team in the arena.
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

// For developers: shows how many moves the rules engine has counted.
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

// For developers: shows which colours the board of a ghost tower can have.
class DebugPossibleColors : public SceneObject, public IBattlePart {
 public:
  void PreBattleInit(BattleScene::VanticGameController& controller) override;
  // The colours are thus visible only from PreBattleInit until the battle itself is set up.
  void Init(BattleScene::VanticGameController& /*controller*/) override { Hide(); }
  void ReturnToPool() override { Hide(); }
  void Describe(Platform::Fields& fields) override;

 private:
  void Hide() const;

  Platform::Handle<Platform::Label> _text;
};

const Platform::Registered<VanticVignette, VanticUsedSkillAnimation, VanticPvPDefendersDescription,
                           DebugMovesCounter, DebugPossibleColors>
    registered;

}  // namespace

void VanticVignette::Init(BattleScene::VanticGameController& controller) {
  _controller = &controller;
  // Hides the red edges at once, so that a low team in the previous battle leaves no trace in this
  // one.
  Fade(false, 0);
  controller.VanticCommandsManager().Listen(this, &VanticVignette::OnChangeHealth);
}

// Adds up the health of the whole team anew for each change to one of the player's heroes, and
// compares the share that is left with `_vignettePercent`.
bool VanticVignette::OnChangeHealth(const Battle::CommandChangeHealth& command) {
  if (command.Hero->AsEnemy()) return false;
  int64_t all = 0;
  int64_t left = 0;
  for (const auto& card : _controller->VanticPlayerHeroes().VanticBattlePlayerHeroes()) {
    // Dead heroes count in neither sum, so the share is that of the living. With two alive at 300
    // and 150 of 1000 each, it is 450 / 2000 = 0.225, which is below the default limit of 0.25,
    // however many have died.
    if (!card || card->BattleHero().IsDied()) continue;
    all += card->Health().Max();
    // For the hero in the command the new value is taken from the command, so the result doesn't
    // depend on whether his card has been updated yet.
    left += &card->BattleHero() == command.Hero ? command.CurrentValue : card->Health().Current();
  }
  // The lower bound of 1 prevents a division by zero when nobody is left. The share is then 0, and
  // the edges are red.
  const bool isShown =
      static_cast<float>(left) / static_cast<float>(std::max<int64_t>(all, 1)) <= _vignettePercent;
  // Fades only when the state changes; otherwise each hit would start the fade again.
  if (isShown != _isShown) Fade(isShown, 0.4F);
  return false;
}

void VanticVignette::Fade(bool isShown, float seconds) {
  _isShown = isShown;
  // A fade that is still running would go on writing the alpha and work against the new one.
  Platform::Tween::KillAllOf(*this);
  // Zero seconds sets the alpha directly, which set-up and ReturnToPool rely on to hide the edges
  // without a fade.
  if (seconds == 0) return SetAlpha(isShown ? 1 : 0);
  Platform::Tweens::Alpha(*this, isShown ? 1 : 0, seconds);
}

// Draws frames that get redder towards the edge and leave the battle visible.
void VanticVignette::Draw(Platform::Drawing& drawing) const {
  const float alpha = Alpha() * drawing.Alpha();
  if (alpha <= 0.01F) return;
  const Platform::Rect area = Rectangle().Rect();
  constexpr int frames = 10;
  // Taken from the width for all four sides, so that the bars are equally thick. On an area 1000
  // wide each frame is 6 thick, and the ten together cover 60 on each side.
  const float width = area.Width * 0.006F;
  for (int i = 0; i < frames; ++i) {
    const float inner = width * static_cast<float>(i);
    // Falls from 1 at the outermost frame to 0.1 at the innermost. Squared, that takes the opacity
    // from 0.55 down to 0.0055 at full alpha, so the inner end has no visible border.
    const float nearness = static_cast<float>(frames - i) / frames;
    const Platform::Color color{0.92F, 0.16F, 0.16F, alpha * 0.55F * nearness * nearness};
    // The upright bars take the full height of the frame, corners included.
    const float height = area.Height - 2 * inner;
    drawing.Add({area.X + inner, area.Y + inner, width, height}, color);
    drawing.Add({area.Right() - inner - width, area.Y + inner, width, height}, color);
    // The level bars fill only the gap between the upright ones. If they overlapped, the corners
    // would be painted twice and look darker, as the colour is translucent.
    const float between = area.Width - 2 * (inner + width);
    drawing.Add({area.X + inner + width, area.Y + inner, between, width}, color);
    drawing.Add({area.X + inner + width, area.Top() - inner - width, between, width}, color);
  }
}

void VanticVignette::Describe(Platform::Fields& fields) {
  Graphic::Describe(fields);
  fields(FIELDS(_vignettePercent));
}

void VanticUsedSkillAnimation::ReturnToPool() {
  StopRoutines();
  _hero->ResetValues();
  // A stopped Show doesn't reach its last line, so the banner has to be hidden here.
  _banner->Object().SetActive(false);
}

void VanticUsedSkillAnimation::OnSkillUsed(VanticBattleHero& hero) {
  _skillName->SetText(hero.Data() ? hero.Data()->SkillName : "");
  // If a skill follows quickly on another, the earlier Show would otherwise hide the banner of the
  // later one.
  StopRoutines();
  StartRoutine(Show());
  // Must come after Show, which activates the banner. When the figure is activated for the first
  // time, it hides itself.
  if (hero.Data()) _hero->Init(hero.Id());
}

Platform::Routine VanticUsedSkillAnimation::Show() {
  Platform::Transform& place = _banner->Transform();
  // StopRoutines ends the routine but not its tweens, so a fade of the previous banner could still
  // be running.
  Platform::Tween::KillAllOf(place);
  Platform::Tween::KillAllOf(*_banner);
  _banner->Object().SetActive(true);
  _banner->SetAlpha(1);
  // Starts flat, at a fifth of its height, and springs open.
  place.SetLocalScale({1, 0.2F, 1});
  Platform::Tweens::ScaleY(place, 1, 0.15F).SetEase(Platform::Ease::OutBack);
  // Includes the 0.15 seconds of opening. With the fade, the banner is visible for 1.15 seconds.
  co_await Platform::WaitSeconds(0.9);
  Platform::Tweens::Alpha(*_banner, 0, 0.25F);
  co_await Platform::WaitSeconds(0.25);
  _banner->Object().SetActive(false);
}

void VanticUsedSkillAnimation::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_skillName, _banner, _hero));
}

void VanticPvPDefendersDescription::Init(BattleScene::VanticGameController& controller) {
  const auto& config = controller.VanticBattleGameConfig();
  const bool isArena = config.LevelType == Tables::LevelType::PvP;
  // Set before the return below, so that the display is also switched off in battles outside the
  // arena.
  _visibilitySwitch->SetState(isArena);
  // Without a name for the defenders, both labels keep the text they had.
  if (!isArena || config.DefendersName.empty()) return;
  _opponentTeamNameLabel->SetText(config.DefendersName);
  _opponentTeamPowerLabel->SetText(
      {_powerIconName, Services().StringFormatter()->FormatPowerAmount(config.DefendersPower)});
}

void VanticPvPDefendersDescription::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(
      FIELDS(_opponentTeamNameLabel, _opponentTeamPowerLabel, _visibilitySwitch, _powerIconName));
}

void DebugMovesCounter::ShowIfWanted() const {
  // The root is optional: without one there is nothing to switch, but the count is still updated.
  if (_root) _root->SetActive(Services().LocalData()->ShowDevInfo().Get());
}

void DebugMovesCounter::Init(BattleScene::VanticGameController& controller) {
  ShowIfWanted();
  // Follows later changes of the local data, so that the counter can be switched on or off during
  // a battle.
  Services().LocalData()->DataChanged.SubscribeOnceAsWeak(
      {this, [this](const Ostrel::Core::EventArgs&) { ShowIfWanted(); }});
  // The commands only report changes, so the count at the start has to be read from the grid
  // controller.
  _movesCountText->SetText(std::to_string(controller.GameConfig().GridController().MovesCount()));
  controller.VanticCommandsManager().Listen(this, &DebugMovesCounter::MovesCounterChanged);
}

bool DebugMovesCounter::MovesCounterChanged(const Battle::CommandChangeMovesCounter& command) {
  _movesCountText->SetText(std::to_string(command.MovesCounter));
  return false;
}

void DebugMovesCounter::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_root, _movesCountText));
}

void DebugPossibleColors::PreBattleInit(BattleScene::VanticGameController& controller) {
  const bool isShown =
      Ostrel::Core::CodeStatics::IsDevelopmentBuild() &&
      controller.VanticBattleGameConfig().LevelType == Tables::LevelType::GhostTower;
  // Set in both cases, because the label may still be in the state of an earlier battle.
  _text->Object().SetActive(isShown);
  if (!isShown) return;
  std::string text = "Colors you can use: ";
  for (const auto color : controller.GameConfig().GridController().Grid().GetPossibleColors()) {
    const std::string name(Base::EnumName(color));
    // The name in lower case serves as the value of the colour tag, and the name as it stands is
    // the visible text, so each name is written in its own colour.
    text += Base::Format("<color={0}>{1}</color> ", Base::ToLower(name), name);
  }
  _text->SetText(text);
}

void DebugPossibleColors::Hide() const {
  _text->Object().SetActive(false);
}

void DebugPossibleColors::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_text));
}

}  // namespace Brannick::BattleScene
