// Trackers that collect data during the playback of a battle, for the report at its end.

#include <algorithm>

#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/heroes/hero.h"
#include "battle/combat/heroes/statuses.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/hero_commands.h"
#include "battle/scene/enemies/enemies_heroes.h"
#include "battle/scene/screen/battle_part.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "battle/setup/records/battle_game_config.h"
#include "battle/setup/records/conversions.h"
#include "data/root/local_data_manager.h"
#include "platform/fields/class_info.h"

namespace Brannick::BattleScene {
namespace {

// Notes which enemies died, in which order and wave.
class VanticDeathsTracker : public SceneObject, public IBattlePart {
 public:
  void Init(BattleScene::VanticGameController& controller) override;

 private:
  bool OnWaveChanged(const Battle::CommandChangeWave& command);
  bool OnHeroDied(const Battle::CommandHeroDie& command);

  // Set at run time, not by layouts.
  BattleScene::VanticGameController* _controller = nullptr;
  int64_t _currentWave = 1;
  uint16_t _nextKillOrder = 1;
};

// Counts how often each of the player's heroes used his skill, and the damage that it did.
class VanticSkillUsedTracker : public SceneObject, public IBattlePart {
 public:
  void Init(BattleScene::VanticGameController& controller) override;

 private:
  bool OnSkillUse(const Battle::CommandUseSkill& command);
  bool OnChangeHealth(const Battle::CommandChangeHealth& command);
  // Null if the caster isn't one of the player's heroes.
  Setup::SkillUsedData* DataOf(Battle::ISkillCaster* caster) const;

  // Set at run time, not by layouts.
  BattleScene::VanticGameController* _controller = nullptr;
};

// Notes how auto battle was used, and stores the chosen mode for the next battle.
class VanticAutoBattleUsageTracker : public SceneObject, public IBattlePart {
 public:
  void Init(BattleScene::VanticGameController& controller) override;

 private:
  bool OnAutoBattleStateChanged(const Battle::CommandSetAutoBattle& command);

  // Set at run time, not by layouts.
  BattleScene::VanticGameController* _controller = nullptr;
};

const Platform::Registered<VanticDeathsTracker, VanticSkillUsedTracker,
                           VanticAutoBattleUsageTracker>
    registered;

bool IsPlayerHero(const VanticGameController& controller, const Battle::IBattleHero* hero) {
  return hero &&
         std::ranges::count(controller.GameConfig().BattlePlayerHeroes().Heroes(), hero) > 0;
}

uint64_t Damage(const Battle::CommandChangeHealth& command) {
  return command.ChangeValue < 0 ? static_cast<uint64_t>(-command.ChangeValue) : 0;
}

}  // namespace

void VanticDeathsTracker::Init(BattleScene::VanticGameController& controller) {
  _controller = &controller;
  _currentWave = 1;
  _nextKillOrder = 1;
  controller.VanticBattleGameConfig().DeadEnemiesData.clear();
  VanticCommandsManager& commands = controller.VanticCommandsManager();
  commands.Listen(this, &VanticDeathsTracker::OnWaveChanged);
  commands.Listen(this, &VanticDeathsTracker::OnHeroDied);
}

bool VanticDeathsTracker::OnWaveChanged(const Battle::CommandChangeWave& command) {
  _currentWave = command.CurrentWaveNumber;
  _nextKillOrder = 1;
  return false;
}

bool VanticDeathsTracker::OnHeroDied(const Battle::CommandHeroDie& command) {
  auto& config = _controller->VanticBattleGameConfig();
  const auto* const data = config.BattleHeroesData.Find(command.Hero);
  if (!data || !command.Hero->AsEnemy()) return false;
  config.DeadEnemiesData.push_back(
      // In the arena, the enemies are heroes.
      {.EnemyId = data->HeroId != 0 ? data->HeroId : data->EnemyId,
       .KillOrder = _nextKillOrder++,
       .Wave = _currentWave,
       .HeroColor = Setup::ColorConverter::ConvertToHeroColor(command.Hero->HeroColor()),
       .Name = data->Name,
       .IsBoss = _controller->VanticEnemiesHeroes().IsBoss(*command.Hero)});
  return false;
}

void VanticSkillUsedTracker::Init(BattleScene::VanticGameController& controller) {
  _controller = &controller;
  VanticCommandsManager& commands = controller.VanticCommandsManager();
  commands.Listen(this, &VanticSkillUsedTracker::OnSkillUse);
  commands.Listen(this, &VanticSkillUsedTracker::OnChangeHealth);
}

Setup::SkillUsedData* VanticSkillUsedTracker::DataOf(Battle::ISkillCaster* caster) const {
  Battle::IBattleHero* const hero = caster ? caster->AsHero() : nullptr;
  if (!IsPlayerHero(*_controller, hero)) return nullptr;
  auto& config = _controller->VanticBattleGameConfig();
  const auto* const data = config.BattleHeroesData.Find(hero);
  if (!data) return nullptr;
  const int32_t posX = hero->PositionForSkills().X;
  const auto found = std::ranges::find_if(config.SkillUsedData, [&](const auto& each) {
    return each.PosX == posX && each.HeroId == data->HeroId;
  });
  if (found != config.SkillUsedData.end()) return &*found;
  config.SkillUsedData.push_back({.PosX = posX, .HeroId = data->HeroId});
  return &config.SkillUsedData.back();
}

bool VanticSkillUsedTracker::OnSkillUse(const Battle::CommandUseSkill& command) {
  Setup::SkillUsedData* const data = DataOf(command.Caster);
  if (!data) return false;
  ++data->SkillUsedCount;
  for (const auto& effect : command.SkillsData) {
    for (const auto& chained : *effect.ChainedCommands) {
      const auto* const change = chained->As<Battle::CommandChangeHealth>();
      if (change) data->SkillDirectDamages += Damage(*change);
    }
  }
  return false;
}

bool VanticSkillUsedTracker::OnChangeHealth(const Battle::CommandChangeHealth& command) {
  Battle::IStatus* const status = command.Invoker.Status();
  if (!status || Damage(command) == 0) return false;
  // Damage that the player's own heroes take from a status doesn't count. Damage that one of their
  // statuses reflects to the attacker does count.
  const bool isReflected = status->Class().Is(Battle::ReflectDamageStatus::kClass);
  if (!isReflected && IsPlayerHero(*_controller, &status->TargetHero())) return false;
  if (Setup::SkillUsedData* const data = DataOf(status->Caster())) {
    data->SkillStatusesDamages += Damage(command);
  }
  return false;
}

void VanticAutoBattleUsageTracker::Init(BattleScene::VanticGameController& controller) {
  _controller = &controller;
  controller.VanticCommandsManager().Listen(
      this, &VanticAutoBattleUsageTracker::OnAutoBattleStateChanged);
}

bool VanticAutoBattleUsageTracker::OnAutoBattleStateChanged(
    const Battle::CommandSetAutoBattle& command) {
  if (command.UniqueId == 0) {
    _controller->VanticBattleGameConfig().AutoBattleUsageData.ChangeState(command.Enable);
  }
  auto& state = Services().LocalData()->AutoBattleState();
  if (command.Enable) {
    state.Set(command.UniqueId);
  } else if (state.Get() == command.UniqueId) {
    state.Set(-1);
  }
  return false;
}

}  // namespace Brannick::BattleScene
