#include "battle/scene/screen/vantic_game_controller.h"

#include <algorithm>

#include "app/contract/client_configs.h"
#include "app/contract/input_blocker.h"
#include "app/contract/panel_instance.h"
#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "app/contract/tutorial_state.h"
#include "app/contract/tutorials.h"
#include "base/format.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/heroes/hero.h"
#include "battle/engine/controllers/auto_battle.h"
#include "battle/engine/controllers/consumables.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/game_controllers.h"
#include "battle/engine/controllers/goals.h"
#include "battle/engine/grid/grid_controller.h"
#include "battle/engine/grid/slot.h"
#include "battle/scene/enemies/enemies_heroes.h"
#include "battle/scene/enemies/enemy_hero.h"
#include "battle/scene/grid/grid_projectiles.h"
#include "battle/scene/grid/tutorial_highlight.h"
#include "battle/scene/grid/vantic_grid.h"
#include "battle/scene/hud/battle_hud.h"
#include "battle/scene/hud/battle_tooltip.h"
#include "battle/scene/players/player_hero.h"
#include "battle/scene/players/player_heroes.h"
#include "battle/scene/screen/battle_timer.h"
#include "battle/scene/screen/pause_config.h"
#include "battle/scene/screen/pre_battle_transitions.h"
#include "battle/scene/skills/vantic_skills_manager.h"
#include "battle/setup/records/conversions.h"
#include "battle/setup/start/battle_data_factory.h"
#include "data/root/data_root.h"
#include "data/tables/static/game_settings.h"
#include "framework/services/assets/asset_handle.h"
#include "framework/services/assets/assets_loader.h"
#include "model/events/events.h"
#include "model/heroes/enemies_templates.h"
#include "model/heroes/hero_template.h"
#include "model/player/player_level_up_presenter.h"
#include "platform/device/screen_sleep.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/finally.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/selectable.h"
#include "services/log/glog.h"
#include "tutorials/tutorial_manager.h"
#include "ui/toolkit/configs/battle_configs.h"
#include "ui/toolkit/pools/prefab_pools_manager.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::BattleScene {

namespace {

const Platform::Registered<VanticGameController, IBattlePart> registered;

constexpr uint16_t kBossEvery = 10;
// The ids of the auto battle modes in the rules engine.
constexpr int32_t kAutoBattle = 0;
constexpr int32_t kAutoSkills = 1;

}  // namespace

VanticGameController::VanticGameController() = default;
VanticGameController::~VanticGameController() = default;

void VanticGameController::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_vanticCommandsManager, _vanticGrid, _vanticGridProjectiles, _vanticPlayerHeroes,
                _vanticEnemiesHeroes, _vanticSkillsManager, _prefabPoolsManager,
                _transitionsController, _animationsContainer, _hud, _battleMusicWaitAfterRevive,
                _startBlockerSeconds, _onInitializationEnded));
  fields.Optional(FIELDS(_parts, _battleStartBlocker, _autoBattleSwitch, _autoSkillsSwitch,
                         _preBattleEndedSwitch, _buttons));
  fields.Call("OnClickAutoBattle", &VanticGameController::OnClickAutoBattle);
  fields.Call("OnClickAutoUseSkills", &VanticGameController::OnClickAutoUseSkills);
  fields.Call("OnClickSettings", &VanticGameController::OnClickSettings);
}

template <class Function>
void VanticGameController::ForEachPart(const Function& tell) const {
  for (const auto& part : _parts) {
    if (part) tell(*part);
  }
}

Battle::IGameConfig& VanticGameController::GameConfig() const {
  return _config->GameController->GameConfig();
}
BattleScene::VanticGrid& VanticGameController::VanticGrid() const {
  return *_vanticGrid;
}
VanticGridProjectiles& VanticGameController::GridProjectiles() const {
  return *_vanticGridProjectiles;
}
VanticSkillsManager& VanticGameController::SkillsManager() const {
  return *_vanticSkillsManager;
}
BattleScene::VanticPlayerHeroes& VanticGameController::VanticPlayerHeroes() const {
  return *_vanticPlayerHeroes;
}
BattleScene::VanticEnemiesHeroes& VanticGameController::VanticEnemiesHeroes() const {
  return *_vanticEnemiesHeroes;
}
Ui::PrefabPoolsManager& VanticGameController::PrefabPoolsManager() const {
  return *_prefabPoolsManager;
}
Platform::GameObject& VanticGameController::AnimationsContainer() const {
  return _animationsContainer->Object();
}
PreBattleTransitionsController& VanticGameController::TransitionsController() const {
  return *_transitionsController;
}

const Ui::BattleSpeedConfig* VanticGameController::BattleSpeedConfig() const {
  static const Ui::BattleSpeedConfig usual;
  return _config->BattleSpeedConfig ? _config->BattleSpeedConfig.Get() : &usual;
}

void VanticGameController::Init(PanelBehaviour& panel, GameConfigPointer config,
                                PanelInitializationTypeEnum type) {
  using enum PanelInitializationTypeEnum;
  const GameConfigPointer last = _config;  // keeps the last battle alive until its views are gone
  Leave();
  _battlePanel = &panel;
  _config = std::move(config);
  _isInPreBattle = type == PreBattle;
  _isInTeamEditMode = false;
  if (_preBattleEndedSwitch) _preBattleEndedSwitch->SetState(!_isInPreBattle);
  if (_battleStartBlocker) _battleStartBlocker->SetActive(true);
  KeepScreenAwake();
  SetButtonsActive(true);
  _vanticCommandsManager->Init({this, &VanticGameController::OnCommandsFinished});
  _itemCollector = FindPart<IItemCollector>();
  _tutorialHighlight = std::make_unique<VanticBattleTutorialHighlight>(*_vanticGrid);
  if (_autoBattleSwitch) {
    _autoBattleSwitch->SetState(false);
    _autoBattleSwitch->Object().SetActive(!_isInPreBattle && _config->AutoBattleVisible);
  }
  if (_autoSkillsSwitch) {
    _autoSkillsSwitch->SetState(false);
    _autoSkillsSwitch->Object().SetActive(!_isInPreBattle && _config->AutoSkillVisible);
  }
  if (type != BattleFromPreBattle) {
    _transitionsController->Init(_config->LevelType, type != PreBattle);
  }
  const auto& services = Services();
  if (!_isInPreBattle) {
    _config->TimerData = {};
    BattleTimer(*this).StartTimer({_config, &_config->TimerData});
  }
  ForEachPart([&](IBattlePart& part) {
    if (_isInPreBattle) {
      part.PreBattleInit(*this);
    } else {
      part.Init(*this);
    }
  });
  if (services.PlayerLevelUpPresenter()) {
    services.PlayerLevelUpPresenter()->SetCanDisplayPopup(false);
  }
  auto* const tutorials = dynamic_cast<TutorialManager*>(services.TutorialManager());
  if (tutorials) tutorials->Utils().SetBattle(this, Liveness());
  _routines.Start(LiftStartBlocker());
}

void VanticGameController::ReInit(GameConfigPointer config, PanelInitializationTypeEnum type) {
  if (!_battlePanel) {
    GLog::Error("Cannot re-init game controller, battle panel null");
    return;
  }
  Init(*_battlePanel, std::move(config), type);
}

void VanticGameController::Leave() {
  _routines.Stop();
  _isAutoBattleDeciding = false;
  _battleLoaded = false;
  _vanticCommandsManager->Leave();
  _tutorialHighlight = nullptr;
  ForEachPart([](IBattlePart& part) { part.ReturnToPool(); });
  for (size_t i = AnimationsContainer().ChildCount(); i-- > 0;)
    Destroy(&AnimationsContainer().Child(i));
  _config = nullptr;
  KeepScreenAwake();
}

void VanticGameController::UnloadUnusedAssets() {
  Leave();
  _vanticGrid->UnloadEffects();
  _prefabPoolsManager->UnloadUnusedAssets();
}

Platform::Routine VanticGameController::LiftStartBlocker() {
  if (!_isInPreBattle) {
    Platform::Routine loading = LoadAssets();
    co_await loading;
  }
  co_await Platform::WaitSeconds(_startBlockerSeconds);
  if (_battleStartBlocker) _battleStartBlocker->SetActive(false);
  _battleLoaded = true;
  _onInitializationEnded();
}

VanticGameController::GameConfigPointer VanticGameController::CreateFight(
    const FlatBuffersNetworkResponse& answer) const {
  if (!_config || !_isInPreBattle) return nullptr;
  auto fight = Services().BattleDataFactory()->CreateBattle({_config->LevelType, _config->LevelNo},
                                                            answer, false);
  if (!fight) Toast("T_BATTLE_CANT_START");
  return fight;
}

void VanticGameController::TransitionIntoBattle(GameConfigPointer fight, Action onFinished) {
  _vanticGrid->Prepare(fight->GameController->GameConfig().GridController().Grid());
  _transitionsController->TransitionOutOfPreBattle(
      {this, [this, fight, onFinished] {
         ReInit(fight, PanelInitializationTypeEnum::BattleFromPreBattle);
         _routines.Start(EnterFight(onFinished));
       }});
}

bool VanticGameController::IsLoadingAssets() const {
  return IsLoadingHeroesAssets() || std::ranges::any_of(_parts, [](const auto& part) {
           return part && part->IsLoadingAssets();
         });
}

Platform::Routine VanticGameController::LoadAssets() {
  PreloadHeroesAssets();
  IInputBlocker* const blocker = Services().PanelsManager()->InputBlocker();
  if (!IsLoadingAssets()) co_return;
  if (blocker) blocker->Block(InputBlockReason::GeneralLoading, *this);
  const Platform::Finally unblock({this, [this, blocker] {
                                     if (blocker) blocker->Unblock(*this);
                                   }});
  co_await Platform::WaitWhile([this] { return IsLoadingAssets(); });
}

// Loads the assets of all fighters, so that those of later waves don't appear late.
void VanticGameController::PreloadHeroesAssets() {
  const auto& services = Services();
  const auto* const configs = services.ClientConfigs();
  const bool showsHeroes = configs && configs->AdditionalBattleConfig() &&
                           configs->AdditionalBattleConfig()->ShowHeroModelDuringSkillEffect();
  auto& data = *services.DataRoot();
  for (const auto& [hero, fighter] : _config->BattleHeroesData) {
    const auto enemy =
        fighter.EnemyId != 0 ? data.EnemiesTemplates().Find(fighter.EnemyId) : nullptr;
    if (enemy) {
      PreloadHeroAsset(enemy->Data().BodyFile());
      // Enemies only appear when their sounds are loaded.
      for (const uint64_t voice : enemy->GetAllSoundFiles())
        if (!services.AudioManager()->HasSoundFile(voice)) PreloadHeroAsset(voice);
    }
    const auto figure =
        showsHeroes && fighter.HeroId != 0 ? data.HeroesTemplates().Find(fighter.HeroId) : nullptr;
    if (figure) PreloadHeroAsset(figure->Data().BodyFile());
    PreloadHeroAsset(fighter.SkillIconId);
  }
}

// The loader keeps loaded assets until unused ones are unloaded, so the handle can be released at
// once.
void VanticGameController::PreloadHeroAsset(uint64_t fileId) {
  if (fileId == 0 || _heroesAssetsToLoad.contains(fileId)) return;
  const auto handle = Services().AssetsLoader()->LoadAssetAsync(fileId);
  if (!handle) return;
  _heroesAssetsToLoad.insert(fileId);
  handle->OnCompleted({this, [this, fileId](Ostrel::Vantic::Assets::AssetHandle& loaded) {
                         _heroesAssetsToLoad.erase(fileId);
                         loaded.Release();
                       }});
}

Platform::Routine VanticGameController::EnterFight(Action onFinished) {
  Platform::Routine loading = LoadAssets();
  co_await loading;
  _transitionsController->TransitionIntoBattle({this, [this, onFinished] {
                                                  StartBattle();
                                                  onFinished();
                                                }});
}

void VanticGameController::StartBattle() {
  if (_config->AutoBattleState == kAutoBattle && _config->AutoBattleVisible) OnClickAutoBattle();
  if (_config->AutoBattleState == kAutoSkills && _config->AutoSkillVisible) OnClickAutoUseSkills();
  auto& services = Services();
  if (services.TutorialManager()) services.TutorialManager()->NotifyBattleStarted();
  if (_config->BattleStartRequirementsProvider) {
    _config->BattleStartRequirementsProvider->OnBattleStarted(services);
  }
  ForEachPart([](IBattlePart& part) { part.OnBattleStart(); });
}

void VanticGameController::TransitionIntoTeamEdit(Action onFinished) {
  _transitionsController->TransitionIntoTeamEdit({this, [this, onFinished] {
                                                    _isInTeamEditMode = true;
                                                    onFinished();
                                                  }});
}

void VanticGameController::TransitionOutOfTeamEdit(Action onFinished) {
  _transitionsController->TransitionOutOfTeamEdit({this, [this, onFinished] {
                                                     _isInTeamEditMode = false;
                                                     onFinished();
                                                   }});
}

// Exchanges the enemies for others. No kind of battle has a ReRollRequest yet.
void VanticGameController::ReRoll() {
  if (!_config || !_isInPreBattle || !_config->ReRollRequest) return;
  _vanticPlayerHeroes->SendSelectedTeamToServer(
      true, {this, &VanticGameController::ExecuteReRollProcedure});
}

void VanticGameController::ExecuteReRollProcedure() {
  if (!_config || !_isInPreBattle) return;
  Send(_config->ReRollRequest->GetRequest()).Then([this](const auto& answer) {
    if (!_config || !_isInPreBattle) return;
    auto battle = Services().BattleDataFactory()->CreateBattle(
        {_config->LevelType, _config->LevelNo}, answer, true);
    if (battle) ReInit(std::move(battle), PanelInitializationTypeEnum::PreBattle);
  });
}

void VanticGameController::CancelPreBattle() {
  if (!_config || !_isInPreBattle) return;
  const Action leave{this, [this] {
                       if (!_config) return;
                       _config->GameController->Abort();
                       if (_battlePanel) _battlePanel->Close();
                     }};
  _vanticPlayerHeroes->SendSelectedTeamToServer(true, leave);
}

void VanticGameController::ResumeBattle() {
  if (!_isInPreBattle) return;
  ForEachPart([](IBattlePart& part) { part.ResumePreBattle(); });
}

void VanticGameController::OnHide() const {
  ForEachPart([](IBattlePart& part) { part.OnHide(); });
}

VanticBattleHero* VanticGameController::GetVanticBattleHero(const Battle::IBattleHero* hero) const {
  if (!hero) return nullptr;
  if (auto* const enemy = _vanticEnemiesHeroes->GetVanticBattleHero(hero)) return enemy;
  return _vanticPlayerHeroes->GetVanticBattleHero(hero);
}

std::optional<Platform::Vector3> VanticGameController::GetPositionForSkill(
    Battle::ISkillTarget* target) const {
  if (!target) return std::nullopt;
  if (const auto* const hero = GetVanticBattleHero(target->AsHero())) {
    return hero->MiddlePointTransform().Position();
  }
  if (const Battle::Slot* const slot = target->AsSlot()) {
    return _vanticGrid->GetPosition(slot->Position());
  }
  return std::nullopt;
}

std::optional<Platform::Vector3> VanticGameController::GetPositionForSkill(
    Battle::ISkillCaster* caster) const {
  if (!caster) return std::nullopt;
  if (const auto* const hero = GetVanticBattleHero(caster->AsHero())) {
    return hero->MiddlePointTransform().Position();
  }
  for (const auto& part : _parts) {
    const Platform::Transform* const place = part ? part->FindCaster(*caster) : nullptr;
    if (place) return place->Position();
  }
  return std::nullopt;
}

bool VanticGameController::IsGameEnded() const {
  return _config && _config->GameController->IsGameEnded();
}

bool VanticGameController::IsBossLevel() const {
  return _config && IsBossLevel(_config->LevelType, _config->LevelNo);
}

bool VanticGameController::IsBossLevel(Tables::LevelType type, uint16_t number) {
  return type == Tables::LevelType::Campaign && number % kBossEvery == 0;
}

bool VanticGameController::IsAutoBattle() const {
  return _config && GameConfig().AutoBattleManager().IsAutoBattleEnabled();
}

bool VanticGameController::CanUseBattleItems() const {
  return !IsAutoBattle() ||
         !GameConfig().AutoBattleManager().GetAutoBattleController()->BlockAllActions();
}

bool VanticGameController::IsHeroInstanceAllowedInCurrentBattle(
    const Model::IHeroInstance& hero) const {
  return !_config || !_config->BattleStartRequirementsProvider ||
         _config->BattleStartRequirementsProvider->IsHeroInstanceAllowedInCurrentBattle(
             GameConfig().GridController().Grid(), hero);
}

void VanticGameController::Play(const Battle::Ref<Battle::CommandList>& commands) const {
  _vanticCommandsManager->PlayExternalCommands(*commands);
}

void VanticGameController::OnPlayerAction() const {
  LowerTiles();
  ForEachPart([](IBattlePart& part) { part.OnPlayerAction(); });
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
  PlaySound(Sounds::TileTap);
  OnPlayerAction();
  Play(_config->GameController->ApplyPlayerMoveOnGrid(point));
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
  _vanticSkillsManager->ConfirmLastSkillUse();
  bool isUsed = false;
  const auto commands = _config->GameController->UseHeroSkill(hero.BattleHero(), isUsed);
  OnPlayerAction();
  Play(commands);
  return isUsed;
}

void VanticGameController::OnOpenBattleTooltip(VanticBattleHero& hero, bool isPlayerHero) const {
  LowerTiles();
  if (auto* const tooltip = FindPart<BattleTooltip>()) {
    tooltip->Setup(hero,
                   isPlayerHero ? BattleTooltip::Position::Down : BattleTooltip::Position::Up);
  }
}

void VanticGameController::OnCloseBattleTooltip() const {
  if (auto* const tooltip = FindPart<BattleTooltip>()) tooltip->Close();
}

void VanticGameController::CloseBattleTooltipOnHero(const VanticBattleHero& hero) const {
  const auto* const tooltip = FindPart<BattleTooltip>();
  if (tooltip && tooltip->CurrentHero() == &hero) OnCloseBattleTooltip();
}

void VanticGameController::OnSkillUsed(VanticBattleHero& hero) const {
  ForEachPart([&](IBattlePart& part) { part.OnSkillUsed(hero); });
}

void VanticGameController::OnUseBattleConsumableItem(Battle::BattleConsumableItem& item,
                                                     Battle::SkillTargetsList targets) {
  if (!_config || _isInPreBattle) return;
  if (_vanticCommandsManager->IsPlayingCommands()) {
    GLog::Info(
        "User clicked on battle consumable item when VanticCommandsProcessor still is playing "
        "commands");
    return;
  }
  const auto commands = _config->GameController->UseBattleConsumableItem(item, targets);
  const auto used = std::ranges::find_if(*commands, [](const auto& command) {
    return command->template Is<Battle::CommandUsedBattleConsumable>();
  });
  const auto& services = Services();
  if (used != commands->end() && _config->BattleItemUseRequestFactory && services.Login()) {
    const auto& usedItem = *(*used)->As<Battle::CommandUsedBattleConsumable>()->Item;
    if (auto request =
            _config->BattleItemUseRequestFactory->GetRequest(usedItem, *services.Login())) {
      Send(std::move(request));
    }
  }
  OnPlayerAction();
  Play(commands);
}

void VanticGameController::ReviveAll(float percentOfHealth) {
  if (!_config || _isInPreBattle) return;
  Play(_config->GameController->ReviveAll(percentOfHealth));
  KeepScreenAwake();
  SetButtonsActive(true);
  _routines.Start(ResumeMusic());
}

Platform::Routine VanticGameController::ResumeMusic() {
  co_await Platform::WaitSeconds(_battleMusicWaitAfterRevive);
  Services().AudioManager()->PlayMusic(AudioResource(std::string(Sounds::MusicBattle)), this);
}

void VanticGameController::OnClickSettings() {
  if (!_config || _isInPreBattle || !_battleLoaded || IsGameEnded()) return;
  const IPanelsManager& panels = *Services().PanelsManager();
  if (panels.IsVisible(PanelType::BattlePause) || panels.IsVisible(PanelType::BattleVictory) ||
      panels.IsVisible(PanelType::BattleDefeat)) {
    return;
  }
  Open(VanticPausePanelConfig{.BattlePanel = _battlePanel,
                              .LevelType = _config->LevelType,
                              .LevelNo = _config->LevelNo,
                              .BattleTimer = &BattleTimer(*this)});
}

void VanticGameController::OnApplicationPause(bool isPaused) {
  if (!isPaused) return;
  const auto& services = Services();
  const bool hasTutorials = services.DataRoot()->GameSettings().TutorialEnabled() != 0;
  if (!hasTutorials || !IsTutorialActive(services)) OnClickSettings();
}

void VanticGameController::SetButtonsActive(bool areActive) const {
  for (const auto& button : _buttons) {
    if (button) button->SetInteractable(areActive);
  }
}

void VanticGameController::LowerTiles() const {
  if (_tutorialHighlight) _tutorialHighlight->DisableHighlight();
}

void VanticGameController::KeepScreenAwake() const {
  Platform::ScreenSleep::Current().SetAllowed(!_config || _isInPreBattle);
}

void VanticGameController::CustomAwake() {
  SceneObject::CustomAwake();
  if (_hud) _parts.insert(_parts.begin(), Platform::Handle<IBattlePart>(_hud.Get()));
}

void VanticGameController::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  KeepScreenAwake();
}

void VanticGameController::CustomOnDisable() {
  Platform::ScreenSleep::Current().SetAllowed(true);
  SceneObject::CustomOnDisable();
}

void VanticGameController::OnCommandsFinished() {
  if (IsGameEnded()) {
    Platform::ScreenSleep::Current().SetAllowed(true);
    return;
  }
  ForEachPart([](IBattlePart& part) { part.OnPlayerTurn(); });
  if (IsAutoBattle() && !_isAutoBattleDeciding) {
    _autoBattleRoutine.Stop();
    _autoBattleRoutine = _routines.Start(PlayAutoBattle());
  }
}

Platform::Routine VanticGameController::PlayAutoBattle() {
  _isAutoBattleDeciding = true;
  // Waits for the next frame. Otherwise, a move that takes no time to play would start the next
  // move within the same call, and so on without end.
  co_await Platform::NextFrame();
  co_await Platform::WaitWhile([this] {
    return _vanticGridProjectiles->AreAnyFlying() || _vanticCommandsManager->IsPlayingCommands();
  });
  const auto decision = _config->GameController->OnPlayerDecision();
  _isAutoBattleDeciding = false;
  if (decision->IsEmpty()) co_return;
  // Cancels the player's choice of targets before the move is played, because the move may remove
  // these targets.
  OnPlayerAction();
  Play(decision);
}

bool VanticGameController::IsOn(int32_t uniqueId) const {
  const auto* const current = GameConfig().AutoBattleManager().GetAutoBattleController();
  return current && current->UniqueId() == uniqueId;
}

bool VanticGameController::CanSwitchAuto() const {
  return _config && !_isInPreBattle;
}

void VanticGameController::OnClickAutoBattle() {
  if (!CanSwitchAuto()) return;
  SetAutoBattle(!IsOn(kAutoBattle));
}

void VanticGameController::OnClickAutoUseSkills() {
  if (!CanSwitchAuto()) return;
  SetAutoUseSkills(!IsOn(kAutoSkills));
}

void VanticGameController::SetAutoBattle(bool isOn) {
  if (_autoSkillsSwitch) _autoSkillsSwitch->SetState(false);
  if (_autoBattleSwitch) _autoBattleSwitch->SetState(isOn);
  ForEachPart([&](IBattlePart& part) { part.OnAutoBattleChanged(isOn); });
  SetAutoBattle(kAutoBattle, isOn);
}

void VanticGameController::SetAutoUseSkills(bool isOn) {
  if (_autoSkillsSwitch) _autoSkillsSwitch->SetState(isOn);
  if (_autoBattleSwitch) _autoBattleSwitch->SetState(false);
  SetAutoBattle(kAutoSkills, isOn);
}

void VanticGameController::SetAutoBattle(int32_t uniqueId, bool isOn) {
  if (!isOn) {
    _autoBattleRoutine.Stop();
    _isAutoBattleDeciding = false;
  }
  auto& manager = GameConfig().AutoBattleManager();
  Play(isOn ? manager.Enable(uniqueId) : manager.Disable());
}

bool VanticGameController::IsOnTop() const {
  if (!_config) return false;
  const auto top = Services().PanelsManager()->GetTopMostPanel();
  return top && top->Type() == PanelType::Battle;
}

void VanticGameController::ChangeHeroMana(float manaPercent, Battle::ElementColor color) {
  if (!IsOnTop() || _isInPreBattle) return;
  for (Battle::IBattleHero* const hero : GameConfig().BattlePlayerHeroes().GetAliveHeroes()) {
    if (hero->HeroColor() != color) continue;
    const double mana =
        static_cast<double>(hero->Mana().MaxValue()) * std::max(0.0F, manaPercent) / 100;
    const auto commands = Battle::CommandList::New();
    hero->Mana().ChangeManaValue(mana, *commands, hero, false);
    Play(commands);
    return;
  }
}

void VanticGameController::HighlightBattleHeroes(bool active) {
  if (IsOnTop()) _vanticPlayerHeroes->HighlightHeroes(active);
}

void VanticGameController::HighlightTiles(int32_t column, int32_t row) {
  if (IsOnTop() && !_isInPreBattle) _tutorialHighlight->HighlightItems({column, row});
}

void VanticGameController::OnTutorialEnded() {
  LowerTiles();
  _vanticPlayerHeroes->HighlightHeroes(false);
}

bool VanticGameController::IsPlayersTurn() const {
  return IsOnTop() && !_isInPreBattle && _battleLoaded && !IsGameEnded() && !IsAutoBattle() &&
         !_vanticCommandsManager->IsPlayingCommands() && !_vanticGridProjectiles->AreAnyFlying();
}

}  // namespace Brannick::BattleScene
