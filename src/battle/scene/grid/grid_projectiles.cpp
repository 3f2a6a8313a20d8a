#include "battle/scene/grid/grid_projectiles.h"

#include "battle/combat/heroes/hero.h"
#include "battle/scene/grid/vantic_grid.h"
#include "battle/scene/heroes/vantic_battle_hero.h"
#include "battle/scene/items/item_picture.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "platform/animation/tween.h"
#include "platform/fields/class_info.h"
#include "platform/picture/drawing.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/configs/battle_configs.h"

namespace Brannick::BattleScene {

namespace {

const Platform::Registered<MovableProjectile, VanticGridProjectiles> registered;

constexpr float kFlightSeconds = 0.22F;

}  // namespace

void MovableProjectile::Fly(Platform::Vector3 end, float seconds, Battle::ElementColor color) {
  _element = color;
  Platform::Tween::Property(Transform(), &Platform::Transform::Position,
                            &Platform::Transform::SetPosition, end, seconds)
      .SetOwner(*this)
      .OnComplete({this, &MovableProjectile::Leave});
}

void MovableProjectile::Leave() {
  Destroy(&Object());
}

void MovableProjectile::Draw(Platform::Drawing& drawing) const {
  const ElementPaint& paint = PaintOf(_element);
  const Platform::Rect area = Rectangle().Rect();
  const auto disc = [&](float part, const Platform::Color& color, float alpha) {
    const float size = area.Width * part;
    drawing.Add(Platform::Drawing::Box{
        .Area = {area.Center().X - size / 2, area.Center().Y - size / 2, size, size},
        .Top = color,
        .Bottom = color,
        .Radius = size / 2,
        .Alpha = alpha * drawing.Alpha()});
  };
  disc(1, paint.Light, 0.45F);
  disc(0.7F, paint.Dark, 1);
  disc(0.4F, {}, 1);
}

void VanticGridProjectiles::Init(BattleScene::VanticGameController& controller) {
  _controller = &controller;
  VanticCommandsManager& commands = controller.VanticCommandsManager();
  commands.Listen(this, &VanticGridProjectiles::PlayerAttackCommand);
  commands.Listen(this, &VanticGridProjectiles::PlayerAttackBlockedByItem);
  commands.Listen(this, &VanticGridProjectiles::EndGridCommand);
}

void VanticGridProjectiles::ReturnToPool() {
  StopRoutines();
  _attackingProjectiles = _manaProjectiles = _projectilesForAutoBattle = 0;
}

float VanticGridProjectiles::Shoot(Platform::Vector3 start, Platform::Vector3 end,
                                   Battle::ElementColor color) const {
  const float seconds =
      kFlightSeconds / _controller->BattleSpeedConfig()->BattleAttackGridProjectileSpeed();
  Platform::GameObject& object =
      Platform::GameObject::Create("Projectile", &_controller->AnimationsContainer());
  object.Transform().AsRectangle()->SetSize({34, 34});
  object.Transform().SetPosition(start);
  object.Add<MovableProjectile>().Fly(end, seconds, color);
  return seconds;
}

bool VanticGridProjectiles::PlayerAttackCommand(const Battle::CommandPlayerAttack& command) {
  StartRoutine(command.Target ? PlayHit(&command) : PlayMiss(&command));
  return false;
}

Platform::Routine VanticGridProjectiles::PlayHit(
    Battle::Ref<const Battle::CommandPlayerAttack> command) {
  // Without a view for the target the hit counts at once.
  if (const VanticBattleHero* const target = _controller->GetVanticBattleHero(command->Target)) {
    ++_attackingProjectiles;
    const Platform::Vector3 start = _controller->VanticGrid().GetPosition(command->Position);
    const Platform::Vector3 end{start.X, target->MiddlePointTransform().Position().Y, 0};
    co_await Platform::WaitSeconds(Shoot(start, end, command->Color));
    --_attackingProjectiles;
  }
  _controller->VanticCommandsManager().PlayInternalCommands(*command->ChainedCommands);
}

Platform::Routine VanticGridProjectiles::PlayMiss(
    Battle::Ref<const Battle::CommandPlayerAttack> command) {
  ++_projectilesForAutoBattle;
  const Platform::Vector3 start = _controller->VanticGrid().GetPosition(command->Position);
  const Platform::Vector3 end{start.X, _controller->EnemiesHeight(), 0};
  co_await Platform::WaitSeconds(Shoot(start, end, command->Color));
  const auto rest = Battle::CommandList::New();
  for (const auto& chained : *command->ChainedCommands) {
    if (chained->Is<Battle::CommandChangeMana>()) {
      StartRoutine(PlayMana(chained, end, command->Color));
    } else {
      rest->Add(chained);
    }
  }
  --_projectilesForAutoBattle;
  _controller->VanticCommandsManager().PlayInternalCommands(*rest);
}

Platform::Routine VanticGridProjectiles::PlayMana(Battle::Ref<Battle::ICommand> command,
                                                  Platform::Vector3 start,
                                                  Battle::ElementColor color) {
  const VanticBattleHero* const hero =
      _controller->GetVanticBattleHero(command->As<Battle::CommandChangeMana>()->Hero);
  if (hero) {
    ++_manaProjectiles;
    co_await Platform::WaitSeconds(Shoot(start, hero->MiddlePointTransform().Position(), color));
    --_manaProjectiles;
  }
  _controller->VanticCommandsManager().PlayInternalCommand(command);
}

bool VanticGridProjectiles::PlayerAttackBlockedByItem(
    const Battle::CommandPlayerAttackBlockedByItem& command) {
  StartRoutine(PlayBlocked(&command));
  return false;
}

Platform::Routine VanticGridProjectiles::PlayBlocked(
    Battle::Ref<const Battle::CommandPlayerAttackBlockedByItem> command) {
  // Counts as a hit: the turn may not end before what it causes.
  ++_attackingProjectiles;
  const VanticGrid& grid = _controller->VanticGrid();
  co_await Platform::WaitSeconds(Shoot(grid.GetPosition(command->ProjectileStartingPosition),
                                       grid.GetPosition(command->TargetPosition), command->Color));
  --_attackingProjectiles;
  _controller->VanticCommandsManager().PlayInternalCommands(*command->ChainedCommands);
}

bool VanticGridProjectiles::EndGridCommand(const Battle::CommandEndGridActions& /*command*/) {
  StartRoutine(WaitForHits(_controller->VanticCommandsManager().IsInternalRecord()));
  return true;
}

Platform::Routine VanticGridProjectiles::WaitForHits(bool isInternal) {
  co_await Platform::WaitWhile([this, isInternal] {
    return _attackingProjectiles > 0 ||
           (!isInternal && _controller->VanticCommandsManager().IsPlayingInternalCommands());
  });
  _controller->VanticCommandsManager().ConfirmOfCommandExecution<Battle::CommandEndGridActions>(
      {this, &VanticGridProjectiles::EndGridCommand});
}

}  // namespace Brannick::BattleScene
