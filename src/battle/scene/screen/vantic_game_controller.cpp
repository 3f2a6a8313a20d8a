#include "battle/scene/screen/vantic_game_controller.h"

#include "base/format.h"
#include "battle/combat/heroes/hero.h"
#include "battle/engine/controllers/auto_battle.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/game_controllers.h"
#include "battle/scene/grid/grid_projectiles.h"
#include "battle/scene/grid/vantic_grid.h"
#include "battle/scene/heroes/vantic_battle_hero.h"
#include "battle/scene/screen/battle_trackers.h"
#include "battle/scene/skills/vantic_skills_manager.h"
#include "battle/setup/records/battle_game_config.h"
#include "platform/animation/tween.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/graphic.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "ui/toolkit/configs/battle_configs.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/pools/prefab_pools_manager.h"

namespace Brannick::BattleScene {

namespace {

const Platform::Registered<VanticGameController> registered;

}  // namespace

void VanticGameController::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_vanticCommandsManager, _vanticGrid, _vanticGridProjectiles, _vanticPlayerHeroes,
                _vanticEnemiesHeroes, _vanticSkillsManager, _prefabPoolsManager,
                _animationsContainer, _waveNumber, _combo, _autoBattle, _deathsTracker,
                _skillUsedTracker, _autoBattleUsageTracker));
  fields.Call("OnClickAutoBattle", &VanticGameController::OnClickAutoBattle);
  fields.Call("OnClickAutoUseSkills", &VanticGameController::OnClickAutoUseSkills);
}

Battle::IGameConfig& VanticGameController::GameConfig() const {
  return _config->GameController->GameConfig();
}

BattleScene::VanticGrid& VanticGameController::VanticGrid() const {
  return *_vanticGrid;
}
Ui::PrefabPoolsManager& VanticGameController::PrefabPoolsManager() const {
  return *_prefabPoolsManager;
}
Platform::GameObject& VanticGameController::AnimationsContainer() const {
  return _animationsContainer->Object();
}

const Ui::BattleSpeedConfig* VanticGameController::BattleSpeedConfig() const {
  static const Ui::BattleSpeedConfig usual;
  return _config->BattleSpeedConfig ? _config->BattleSpeedConfig.Get() : &usual;
}

void VanticGameController::Init(GameConfigPointer config) {
  Leave();
  _config = std::move(config);
  _vanticCommandsManager->Init({this, &VanticGameController::OnCommandsFinished});
  const Battle::IEnemiesWaves& waves = GameConfig().EnemiesWaves();
  ShowWave(waves.CurrentWaveNumber(), waves.MaxWaveNumber());
  _combo->Object().SetActive(false);
}

void VanticGameController::InitPreBattle(GameConfigPointer config) {
  Init(std::move(config));
  _isInPreBattle = true;
  _vanticPlayerHeroes->Init(*this);
  _vanticEnemiesHeroes->Init(*this);
  _autoBattle->Object().SetActive(false);
}

// Views listen in the order in which they begin: who counts a death has to hear of it before the
// enemy's view goes, and projectiles of the end of a move before the grid.
void VanticGameController::InitBattle(GameConfigPointer config) {
  Init(std::move(config));
  _isInPreBattle = false;
  _deathsTracker->Init(*this);
  _skillUsedTracker->Init(*this);
  _autoBattleUsageTracker->Init(*this);
  _vanticCommandsManager->Listen(this, &VanticGameController::OnChangeWave);
  _vanticCommandsManager->Listen(this, &VanticGameController::OnCombo);
  _vanticCommandsManager->Listen(this, &VanticGameController::OnSetAutoBattle);
  _vanticCommandsManager->Listen(this, &VanticGameController::OnWin);
  _vanticCommandsManager->Listen(this, &VanticGameController::OnLose);
  _vanticGridProjectiles->Init(*this);
  _vanticGrid->Init(*this);
  _vanticPlayerHeroes->Init(*this);
  _vanticSkillsManager->Init(*this);
  _vanticEnemiesHeroes->Init(*this);
  _autoBattle->Object().SetActive(_config->AutoBattleVisible);
  if (_config->AutoBattleState == 0 && _config->AutoBattleVisible) OnClickAutoBattle();
  if (_config->AutoBattleState == 1 && _config->AutoSkillVisible) OnClickAutoUseSkills();
}

void VanticGameController::Leave() {
  _autoBattleRoutine.Stop();
  _isAutoBattleDeciding = false;
  _vanticCommandsManager->Leave();
  _vanticGridProjectiles->StopRoutines();
  _vanticEnemiesHeroes->StopRoutines();
  _vanticSkillsManager->StopRoutines();
  _vanticGrid->StopRoutines();
  _vanticGrid->ReturnToPool();
  _vanticPlayerHeroes->Show({}, *this);
  _vanticEnemiesHeroes->Show({}, *this);
  _config = nullptr;
}

VanticBattleHero* VanticGameController::GetVanticBattleHero(const Battle::IBattleHero* hero) const {
  if (auto* const enemy = _vanticEnemiesHeroes->GetVanticBattleHero(hero)) return enemy;
  return _vanticPlayerHeroes->GetVanticBattleHero(hero);
}

float VanticGameController::EnemiesHeight() const {
  return _vanticEnemiesHeroes->Transform().Position().Y;
}

bool VanticGameController::IsAutoBattle() const {
  return _config && GameConfig().AutoBattleManager().IsAutoBattleEnabled();
}

bool VanticGameController::CanUseBattleItems() const {
  return !IsAutoBattle() ||
         !GameConfig().AutoBattleManager().GetAutoBattleController()->BlockAllActions();
}

void VanticGameController::OnGridSlotClick(Battle::Point2Int point) {
  if (!_config || _isInPreBattle) return;
  if (!CanUseBattleItems()) {
    GLog::Info("User clicked on grid when auto battle is enabled");
    return;
  }
  if (_vanticCommandsManager->IsPlayingCommands()) {
    GLog::Info("User clicked on grid when VanticCommandsProcessor still is playing commands");
    return;
  }
  _vanticCommandsManager->PlayExternalCommands(
      *_config->GameController->ApplyPlayerMoveOnGrid(point));
}

bool VanticGameController::OnUseSkill(VanticBattleHero& hero) {
  if (!_config || _isInPreBattle) return false;
  if (!CanUseBattleItems()) {
    GLog::Info("User clicked on player when auto battle is enabled");
    return false;
  }
  if (_vanticCommandsManager->ContainsCommand<Battle::CommandChangeWave>() ||
      _vanticCommandsManager->IsWaitingForConfirmation<Battle::CommandChangeWave>()) {
    GLog::Info("User clicked on player when changing wave");
    return false;
  }
  if (const int count = _vanticGridProjectiles->ManaProjectiles(); count > 0) {
    GLog::Info(Base::Format(
        "User clicked on player when mana projectiles still playing animations count: {0}", count));
    return false;
  }
  bool isUsed = false;
  const auto commands = _config->GameController->UseHeroSkill(hero.BattleHero(), isUsed);
  _vanticCommandsManager->PlayExternalCommands(*commands);
  return isUsed;
}

void VanticGameController::OnCommandsFinished() {
  if (_config->GameController->IsGameEnded()) return;
  if (IsAutoBattle() && !_isAutoBattleDeciding) {
    _autoBattleRoutine.Stop();
    _autoBattleRoutine = StartRoutine(PlayAutoBattle());
  }
}

Platform::Routine VanticGameController::PlayAutoBattle() {
  _isAutoBattleDeciding = true;
  // Not in the frame in which a list ended: one that plays within its call would never let go.
  co_await Platform::NextFrame();
  co_await Platform::WaitWhile([this] {
    return _vanticGridProjectiles->AreAnyFlying() || _vanticCommandsManager->IsPlayingCommands();
  });
  const auto decision = _config->GameController->OnPlayerDecision();
  _isAutoBattleDeciding = false;
  if (!decision->IsEmpty()) _vanticCommandsManager->PlayExternalCommands(*decision);
}

// A click toggles its own mode and takes the place of the other one.
void VanticGameController::ToggleAutoBattle(int32_t uniqueId) {
  if (!_config || _isInPreBattle) return;
  const auto* const current = GameConfig().AutoBattleManager().GetAutoBattleController();
  SetAutoBattle(uniqueId, !current || current->UniqueId() != uniqueId);
}

void VanticGameController::SetAutoBattle(int32_t uniqueId, bool isOn) {
  if (!isOn) {
    _autoBattleRoutine.Stop();
    _isAutoBattleDeciding = false;
  }
  auto& manager = GameConfig().AutoBattleManager();
  _vanticCommandsManager->PlayExternalCommands(isOn ? *manager.Enable(uniqueId)
                                                    : *manager.Disable());
}

void VanticGameController::ShowWave(int64_t number, int64_t count) {
  _waveNumber->SetText({number, count});
}

bool VanticGameController::OnChangeWave(const Battle::CommandChangeWave& command) {
  ShowWave(command.CurrentWaveNumber, command.MaxWaves);
  return false;
}

bool VanticGameController::OnCombo(const Battle::CommandChangeComboMultiplier& command) {
  if (command.ComboNumber < 2) {
    _combo->Object().SetActive(false);
    return false;
  }
  _combo->Object().SetActive(true);
  _combo->SetText({command.ComboNumber});
  Platform::Graphic& letters = *_combo->Object().Get<Platform::Graphic>();
  letters.SetAlpha(1);
  Platform::Transform& place = _combo->Transform();
  Platform::Tween::KillAllOf(place);
  Platform::Tween::KillAllOf(letters);
  place.SetLocalScale({1.6F, 1.6F, 1});
  Platform::Tween::Property(place, &Platform::Transform::LocalScale,
                            &Platform::Transform::SetLocalScale, {1, 1, 1}, 0.2F);
  Platform::Tween::Property(letters, &Platform::Graphic::Alpha, &Platform::Graphic::SetAlpha, 0,
                            0.5F)
      .SetDelay(1.5F);
  return false;
}

bool VanticGameController::OnSetAutoBattle(const Battle::CommandSetAutoBattle& command) {
  if (command.UniqueId == 0) {
    _autoBattle->Setup(command.Enable ? "T_BATTLE_AUTO_ON" : "T_BATTLE_AUTO", "Auto");
    _autoBattle->SetTextNoParams();
  }
  return false;
}

bool VanticGameController::OnWin(const Battle::CommandWin& /*command*/) {
  _gameEnded(true);
  return false;
}

bool VanticGameController::OnLose(const Battle::CommandLose& /*command*/) {
  _gameEnded(false);
  return false;
}

}  // namespace Brannick::BattleScene
