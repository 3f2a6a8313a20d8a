#include "battle/scene/heroes/vantic_battle_hero.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "base/format.h"
#include "battle/combat/heroes/battle_hero.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/scene/items/item_picture.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "battle/setup/records/battle_game_config.h"
#include "platform/animation/tween.h"
#include "platform/fields/class_info.h"
#include "platform/picture/drawing.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/tutorials/tutorial_tag.h"

namespace Brannick::BattleScene {

namespace {

using Platform::Rect;
using Paint = Platform::Color;  // graphics have a colour of their own

const Platform::Registered<VanticBattleHero, VanticHeroes, VanticPlayerHeroes, VanticEnemiesHeroes>
    registered;

constexpr Paint kInk{0.106F, 0.086F, 0.188F, 1};

Platform::Drawing::Box Plate(const Rect& area, const Paint& top, const Paint& bottom, float radius,
                             float alpha) {
  return {.Area = area, .Top = top, .Bottom = bottom, .Radius = radius, .Alpha = alpha};
}

}  // namespace

void VanticBattleHero::Init(Battle::IBattleHero& hero,
                            BattleScene::VanticGameController& controller) {
  _hero = &hero;
  _controller = &controller;
  _name = &AddLabel("Name", {0.04F, 0.26F, 0.92F, 0.16F}, 20);
  _turns = &AddLabel("Turns", {0.8F, 0.02F, 0.19F, 0.23F}, 34);
  const auto* const data = controller.VanticBattleGameConfig().BattleHeroesData.Find(&hero);
  if (data) _name->SetText(data->Name);
  _fullHealth = std::max<int64_t>(hero.Health().MaxValue(), 1);
  _fullMana = std::max<double>(static_cast<double>(hero.Mana().MaxValue()), 1);
  Refresh();
}

Platform::Label& VanticBattleHero::AddLabel(std::string name, const Rect& anchors, float size) {
  Platform::GameObject& object = Platform::GameObject::Create(std::move(name), &Object());
  Platform::RectTransform& rectangle = *object.Transform().AsRectangle();
  rectangle.SetAnchors({anchors.X, anchors.Y}, {anchors.Right(), anchors.Top()});
  rectangle.SetSizeDelta({});
  rectangle.SetAnchoredPosition({});
  auto& label = object.Add<Platform::Label>();
  label.SetRayCastTarget(false);
  label.SetFontSize(size);
  label.SetSmallestFontSize(9);
  label.SetBold(true);
  label.SetWraps(false);
  return label;
}

void VanticBattleHero::Refresh() {
  SetHealth(_hero->Health().CurrentValue());
  SetMana(static_cast<double>(_hero->Mana().CurrentValue()));
  SetDead(_hero->IsDied());
  SetCanUseSkill(!_hero->IsDied() && _mana >= _fullMana);
  if (auto* const enemy = _hero->AsEnemy()) SetAttackRate(enemy->AttackRate().CurrentValue());
}

void VanticBattleHero::SetHealth(int64_t health) {
  const int64_t lost = _health - health;
  _health = health;
  if (lost <= 0 || !_hero->AsEnemy()) return;
  // Whoever is hit gives way for a moment.
  Platform::Tween::KillAllOf(Transform(), true);
  Platform::Tween::Property(Transform(), &Platform::Transform::LocalRotation,
                            &Platform::Transform::SetLocalRotation, 5, 0.06F)
      .SetLoops(2, Platform::Tween::Loop::Return);
}

void VanticBattleHero::SetAttackRate(int64_t turns) {
  _turns->SetText(std::to_string(std::max<int64_t>(turns, 0)));
  _turns->SetColor(turns <= 1 ? Paint{1, 0.45F, 0.4F, 1} : Paint{});
}

void VanticBattleHero::SetDead(bool isDead) {
  _isDead = isDead;
  if (isDead) _canUseSkill = false;
  // The player's heroes keep their places.
  if (_hero->AsEnemy()) Object().SetActive(!isDead);
}

void VanticBattleHero::Lunge() {
  const Platform::Vector3 at = Transform().LocalPosition();
  Platform::Tween::KillAllOf(Transform(), true);
  Platform::Tween::Property(Transform(), &Platform::Transform::LocalPosition,
                            &Platform::Transform::SetLocalPosition, {at.X, at.Y - 26, at.Z}, 0.12F)
      .SetLoops(2, Platform::Tween::Loop::Return);
}

void VanticBattleHero::OnPointerClick(Platform::PointerEvent& /*event*/) {
  if (!_hero->AsEnemy() && _canUseSkill) _controller->OnUseSkill(*this);
}

void VanticBattleHero::DrawFace(Platform::Drawing& drawing, const Rect& area) const {
  const ElementPaint& paint = PaintOf(_hero->HeroColor());
  const float alpha = drawing.Alpha();
  const float unit = std::min(area.Width, area.Height);
  const Platform::Vector2 at = area.Center();
  const auto blob = [&](float x, float y, float width, float height, const Paint& color,
                        float rim = 0) {
    drawing.Add(Platform::Drawing::Box{
        .Area = {at.X + (x - width / 2) * unit, at.Y + (y - height / 2) * unit, width * unit,
                 height * unit},
        .Top = color,
        .Bottom = color,
        .Radius = std::min(width, height) / 2 * unit,
        .RimWidth = rim * unit,
        .Rim = kInk,
        .Alpha = alpha});
  };
  const bool isEnemy = _hero->AsEnemy();
  if (isEnemy) {
    for (const float side : {-1.0F, 1.0F}) {
      const std::array horn{Platform::Vector2{at.X + side * 0.34F * unit, at.Y + 0.18F * unit},
                            Platform::Vector2{at.X + side * 0.46F * unit, at.Y + 0.5F * unit},
                            Platform::Vector2{at.X + side * 0.16F * unit, at.Y + 0.32F * unit}};
      drawing.Add(Platform::Drawing::Shape{
          horn, Paint{1, 0.93F, 0.78F, alpha}, 0.03F * unit, {kInk.R, kInk.G, kInk.B, alpha}});
    }
    blob(0, -0.03F, 0.86F, 0.8F, paint.Dark, 0.03F);
    blob(-0.04F, 0.05F, 0.66F, 0.56F, paint.Light);
  } else {
    blob(0, 0.08F, 0.74F, 0.72F, paint.Rim, 0.03F);
    blob(0, -0.02F, 0.58F, 0.58F, {0.98F, 0.82F, 0.68F, 1});
  }
  for (const float side : {-1.0F, 1.0F}) {
    blob(side * 0.15F, 0.06F, 0.19F, 0.21F, {}, 0.02F);
    blob(side * 0.14F, 0.05F, 0.08F, 0.1F, kInk);
  }
  blob(0, -0.17F, isEnemy ? 0.36F : 0.18F, isEnemy ? 0.1F : 0.06F, kInk);
}

void VanticBattleHero::Draw(Platform::Drawing& drawing) const {
  if (!_hero) return;
  const Rect area = Rectangle().Rect();
  const ElementPaint& paint = PaintOf(_hero->HeroColor());
  const float alpha = drawing.Alpha() * (_isDead ? 0.35F : 1);
  const bool isEnemy = _hero->AsEnemy();
  if (!isEnemy) {
    if (_canUseSkill) {
      drawing.Add(Plate({area.X - 5, area.Y - 5, area.Width + 10, area.Height + 10},
                        {1, 0.9F, 0.5F, 1}, {1, 0.7F, 0.2F, 1}, 18, alpha));
    }
    Platform::Drawing::Box card = Plate(area, paint.Light, paint.Rim, 14, alpha);
    card.RimWidth = 3;
    card.Rim = kInk;
    drawing.Add(card);
  }
  DrawFace(drawing, {area.X, area.Y + area.Height * 0.4F, area.Width, area.Height * 0.58F});
  const auto bar = [&](float y, double part, const Paint& color) {
    // An enemy's stand between its element and the turns until it attacks.
    const float edge = area.Width * (isEnemy ? 0.21F : 0.07F);
    const Rect ground{area.X + edge, area.Y + area.Height * y, area.Width - 2 * edge,
                      area.Height * 0.085F};
    drawing.Add(Plate(ground, kInk, kInk, ground.Height / 2, alpha));
    const float width = ground.Width * static_cast<float>(std::clamp(part, 0.0, 1.0));
    if (width < 1) return;
    drawing.Add(Plate({ground.X + 2, ground.Y + 2, std::max(width - 4, 1.0F), ground.Height - 4},
                      color, color * Paint{0.8F, 0.8F, 0.8F, 1}, ground.Height / 2 - 2, alpha));
  };
  const double health = static_cast<double>(_health) / static_cast<double>(_fullHealth);
  bar(0.15F, health, health > 0.3 ? Paint{0.42F, 0.85F, 0.36F, 1} : Paint{0.95F, 0.36F, 0.33F, 1});
  bar(0.045F, _mana / _fullMana,
      _canUseSkill ? Paint{1, 0.79F, 0.3F, 1} : Paint{0.36F, 0.66F, 1, 1});
  const float sign = std::min(area.Width, area.Height) * (isEnemy ? 0.2F : 0.24F);
  const float y = isEnemy ? area.Y + area.Height * 0.04F : area.Top() - sign - 4;
  DrawElementSign(drawing, _hero->HeroColor(), {area.X + 4, y, sign, sign}, {}, 0.16F);
}

void VanticHeroes::Show(const std::vector<Battle::IBattleHero*>& heroes,
                        BattleScene::VanticGameController& controller) {
  RemoveViews();
  const auto count = static_cast<float>(std::max<size_t>(heroes.size(), 1));
  const float widest = heroes.size() < 3 ? 0.33F : 1 / count;
  for (size_t i = 0; i < heroes.size(); ++i) {
    Platform::GameObject& object = Platform::GameObject::Create(
        Base::Format("{0} {1}", heroes[i]->AsEnemy() ? "Enemy" : "Hero", i + 1), &Object());
    const float middle = 0.5F + (static_cast<float>(i) - (count - 1) / 2) * widest;
    Platform::RectTransform& rectangle = *object.Transform().AsRectangle();
    rectangle.SetAnchors({middle - widest * 0.47F, 0.02F}, {middle + widest * 0.47F, 0.98F});
    rectangle.SetSizeDelta({});
    rectangle.SetAnchoredPosition({});
    auto& view = object.Add<VanticBattleHero>();
    view.Init(*heroes[i], controller);
    _views.emplace_back(&view);
  }
}

VanticBattleHero* VanticHeroes::GetVanticBattleHero(const Battle::IBattleHero* hero) const {
  for (const auto& view : _views) {
    if (view && &view->BattleHero() == hero) return view.Get();
  }
  return nullptr;
}

void VanticHeroes::ReturnToPool() {
  StopRoutines();
  RemoveViews();
}

void VanticHeroes::RemoveViews() {
  for (const auto& view : std::exchange(_views, {})) {
    if (!view) continue;
    view->Object().SetActive(false);
    Destroy(&view->Object());
  }
}

void VanticPlayerHeroes::Init(BattleScene::VanticGameController& controller) {
  _controller = &controller;
  const Battle::HeroSpan heroes = controller.GameConfig().BattlePlayerHeroes().Heroes();
  Show({heroes.begin(), heroes.end()}, controller);
  VanticCommandsManager& commands = controller.VanticCommandsManager();
  commands.Listen(this, &VanticPlayerHeroes::OnHealth);
  commands.Listen(this, &VanticPlayerHeroes::OnMana);
  commands.Listen(this, &VanticPlayerHeroes::OnAttackRate);
  commands.Listen(this, &VanticPlayerHeroes::OnCanUseSkill);
  commands.Listen(this, &VanticPlayerHeroes::OnDie);
  commands.Listen(this, &VanticPlayerHeroes::OnResurrect);
}

void VanticPlayerHeroes::HighlightHeroes(bool isHighlighted) const {
  for (const auto& view : Views()) {
    auto& tag = view->Object().GetOrAdd<Ui::TutorialTag>();
    if (isHighlighted) {
      tag.Activate(true);
    } else {
      tag.Deactivate();
    }
  }
}

VanticBattleHero* VanticPlayerHeroes::Find(const Battle::IBattleHero* hero) const {
  return _controller->GetVanticBattleHero(hero);
}

bool VanticPlayerHeroes::OnHealth(const Battle::CommandChangeHealth& command) {
  if (auto* const view = Find(command.Hero)) {
    view->SetHealth(command.CurrentValue, command.CommandId());
  }
  return false;
}

bool VanticPlayerHeroes::OnMana(const Battle::CommandChangeMana& command) {
  if (auto* const view = Find(command.Hero))
    view->SetMana(command.CurrentValue, command.CommandId());
  return false;
}

bool VanticPlayerHeroes::OnAttackRate(const Battle::CommandChangeAttackRate& command) {
  if (auto* const view = Find(command.Hero)) view->SetAttackRate(command.CurrentValue);
  return false;
}

bool VanticPlayerHeroes::OnCanUseSkill(const Battle::CommandCanUseSkill& command) {
  if (auto* const view = Find(command.Hero))
    view->SetCanUseSkill(command.CanUseSkill, command.CommandId());
  return false;
}

bool VanticPlayerHeroes::OnDie(const Battle::CommandHeroDie& command) {
  if (auto* const view = Find(command.Hero)) view->SetDead(true);
  return false;
}

bool VanticPlayerHeroes::OnResurrect(const Battle::CommandHeroResurrect& command) {
  if (auto* const view = Find(command.Hero)) view->SetDead(false);
  return false;
}

void VanticEnemiesHeroes::Init(BattleScene::VanticGameController& controller) {
  _controller = &controller;
  VanticCommandsManager& commands = controller.VanticCommandsManager();
  commands.Listen(this, &VanticEnemiesHeroes::OnWave);
  commands.Listen(this, &VanticEnemiesHeroes::OnAttack);
  ShowWave(controller.GameConfig().EnemiesWaves().CurrentWave());
}

void VanticEnemiesHeroes::ShowWave(const Battle::IEnemiesWave& wave) {
  Show({wave.Heroes().begin(), wave.Heroes().end()}, *_controller);
}

bool VanticEnemiesHeroes::OnWave(const Battle::CommandChangeWave& command) {
  StartRoutine(ChangeWave(command.Wave));
  return true;
}

Platform::Routine VanticEnemiesHeroes::ChangeWave(const Battle::IEnemiesWave* wave) {
  co_await Platform::WaitSeconds(0.3);
  ShowWave(*wave);
  co_await Platform::WaitSeconds(0.3);
  _controller->VanticCommandsManager().ConfirmOfCommandExecution<Battle::CommandChangeWave>(
      {this, &VanticEnemiesHeroes::OnWave});
}

bool VanticEnemiesHeroes::OnAttack(const Battle::CommandEnemyAttack& command) {
  StartRoutine(PlayAttack(&command));
  return true;
}

Platform::Routine VanticEnemiesHeroes::PlayAttack(
    Battle::Ref<const Battle::CommandEnemyAttack> command) {
  if (auto* const attacker = GetVanticBattleHero(command->Hero)) {
    attacker->Lunge();
    co_await Platform::WaitSeconds(0.25);
  }
  VanticCommandsManager& commands = _controller->VanticCommandsManager();
  commands.PlayInternalCommands(*command->ChainedCommands);
  commands.ConfirmOfCommandExecution<Battle::CommandEnemyAttack>(
      {this, &VanticEnemiesHeroes::OnAttack});
}

}  // namespace Brannick::BattleScene
