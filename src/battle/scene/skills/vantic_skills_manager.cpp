#include "battle/scene/skills/vantic_skills_manager.h"

#include "battle/combat/heroes/hero.h"
#include "battle/engine/grid/slot.h"
#include "battle/scene/grid/grid_projectiles.h"
#include "battle/scene/grid/vantic_grid.h"
#include "battle/scene/heroes/vantic_battle_hero.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "platform/fields/class_info.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/configs/battle_configs.h"

namespace Brannick::BattleScene {

namespace {

const Platform::Registered<VanticSkillsManager> registered;

}  // namespace

void VanticSkillsManager::Init(BattleScene::VanticGameController& controller) {
  _controller = &controller;
  controller.VanticCommandsManager().Listen(this, &VanticSkillsManager::UseSkill);
}

void VanticSkillsManager::ConfirmLastSkillUse() {
  if (!std::exchange(_awaited, nullptr)) return;
  _controller->VanticCommandsManager().ConfirmOfCommandExecution<Battle::CommandUseSkill>(
      {this, &VanticSkillsManager::UseSkill});
}

void VanticSkillsManager::ReturnToPool() {
  StopRoutines();
  _awaited = nullptr;
  _playing = 0;
}

bool VanticSkillsManager::UseSkill(const Battle::CommandUseSkill& command) {
  _awaited = &command;
  StartRoutine(PlaySkill(&command, _controller->VanticCommandsManager().IsInternalRecord()));
  return true;
}

Platform::Routine VanticSkillsManager::PlaySkill(Battle::Ref<const Battle::CommandUseSkill> command,
                                                 bool isInternal) {
  constexpr float seconds = 0.25F;
  ++_playing;
  VanticCommandsManager& commands = _controller->VanticCommandsManager();
  const float speed = _controller->BattleSpeedConfig()->BattleSkillsAnimationsSpeed();
  Battle::IBattleHero* const caster = command->Caster ? command->Caster->AsHero() : nullptr;
  const VanticBattleHero* const from = _controller->GetVanticBattleHero(caster);
  for (const auto& effect : command->SkillsData) {
    bool isFlying = false;
    for (Battle::ISkillTarget* const target : effect.Targets) {
      if (command->IsSilent || !from || !target) continue;
      Platform::Vector3 end;
      if (const VanticBattleHero* const hero = _controller->GetVanticBattleHero(target->AsHero())) {
        end = hero->MiddlePointTransform().Position();
      } else if (const Battle::ISlot* const slot = target->AsSlot()) {
        end = _controller->VanticGrid().GetPosition(slot->Position());
      } else {
        continue;
      }
      Platform::GameObject& object =
          Platform::GameObject::Create("Effect", &_controller->AnimationsContainer());
      object.Transform().AsRectangle()->SetSize({44, 44});
      object.Transform().SetPosition(from->MiddlePointTransform().Position());
      object.Add<MovableProjectile>().Fly(end, seconds / speed, caster->HeroColor());
      isFlying = true;
    }
    if (isFlying) co_await Platform::WaitSeconds(seconds / speed);
    if (isInternal) {  // the skill of a trigger
      commands.PlayNext(*effect.ChainedCommands);
      continue;
    }
    commands.PlayInternalCommands(*effect.ChainedCommands);
    auto chained = Platform::WaitWhile(
        [this] { return _controller->VanticCommandsManager().IsPlayingInternalCommands(); });
    co_await chained;
  }
  --_playing;
  if (_awaited == command.get()) ConfirmLastSkillUse();
}

}  // namespace Brannick::BattleScene
