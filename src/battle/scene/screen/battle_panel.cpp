#include "battle/scene/screen/battle_panel.h"

#include "app/contract/panel_instance.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "battle/scene/consumables/consumable_items.h"
#include "battle/scene/players/player_heroes_inventory.h"
#include "battle/scene/screen/dummy_battle.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "battle/setup/start/battle_data_factory.h"
#include "battle/setup/start/last_battle.h"
#include "data/root/data_root.h"
#include "framework/core/kernel/code_statics.h"
#include "model/heroes/heroes_teams.h"
#include "model/levels/level_types.h"
#include "model/player/player_level_up_presenter.h"
#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/rect_transform.h"
#include "scripting/host_type.h"
#include "services/log/glog.h"
#include "ui/toolkit/banners/quest_progress_notification_manager.h"

namespace Brannick::BattleScene {

namespace {

using enum Setup::VanticBattleGameConfig::PanelInitializationTypeEnum;

const Platform::Registered<BattlePanel, BattleAnalyticsSender> registered;

// The part of a battle's configuration that scripts can read. Scripts may outlive the battle, so
// they get a copy.
struct ScriptedConfig {
  Tables::LevelType LevelType = Tables::LevelType::None;
  uint16_t LevelNo = 0;
};

std::shared_ptr<ScriptedConfig> ConfigOf(BattlePanel& panel) {
  const auto& battle = panel.VanticGameController().Config();
  if (!battle) return nullptr;
  return std::make_shared<ScriptedConfig>(battle->LevelType, battle->LevelNo);
}

const Scripting::HostType<ScriptedConfig> scriptedConfig =
    Scripting::HostType<ScriptedConfig>("Brannick.Vantic",
                                        "Brannick.Vantic.Battle.VanticBattleGameConfig")
        .Property("LevelType", &ScriptedConfig::LevelType)
        .Property("LevelNo", &ScriptedConfig::LevelNo);
const Scripting::HostType<BattlePanel> scripted =
    Scripting::HostType<BattlePanel>("Brannick.Vantic", "Brannick.Vantic.UI.General.BattlePanel")
        .Property("VanticBattleGameConfig", &ConfigOf)
        .Property("PlayerHeroesInventory", [](BattlePanel& panel) {
          return panel.VanticGameController().FindPart<VanticPlayerHeroesInventory>();
        });

}  // namespace

void BattlePanel::Describe(Platform::Fields& fields) {
  PanelBehaviour::Describe(fields);
  fields(FIELDS(_vanticGameController));
  fields.Optional(FIELDS(_elementsTooltip));
}

void BattlePanel::CustomAwake() {
  PanelBehaviour::CustomAwake();
  Services().PanelsManager()->PanelLoaded.SubscribeOnceAsWeak({this, &BattlePanel::OnScreenLoaded});
}

void BattlePanel::Setup(Setup::VanticBattleGameConfig& config) {
  const auto battle = SetupConfig()->Find<Setup::VanticBattleGameConfig>();
  // If the player returns to the same battle from another screen, it continues where he left it.
  if (battle == _shownConfig.lock() && _vanticGameController->Config()) {
    GLog::Info("Resume Battle");
    _vanticGameController->ResumeBattle();
    return;
  }
  _shownConfig = battle;
  if (LaunchDebug()) return;
  if (!config.GameController) return LaunchTestBattle();
  ChooseTeam(config.LevelType);
  _vanticGameController->Init(*this, battle, PreBattle);
}

void BattlePanel::ChooseTeam(Tables::LevelType levelType) {
  auto& data = *Services().DataRoot();
  const auto settings =
      levelType == Tables::LevelType::None ? nullptr : data.LevelTypesCache().Find(levelType);
  if (!settings) {
    GLog::Warning("Can't find a team for this game mode. Switching to default.");
  }
  Model::HeroesTeams& teams = data.HeroesTeams();
  const int32_t number = settings ? settings->Data().HeroTeamNo() : 1;
  teams.SetCurrentTeamIndex(teams.GetTeam(number).GetTeamServerIndex());
}

bool BattlePanel::LaunchDebug() {
  if (!Ostrel::Core::CodeStatics::EnableDevelopmentTools()) return false;
  Platform::SettingsStore& settings = *Platform::Host::Current().Settings();
  if (!settings.Has(LAUNCH_LAST_BATTLE_KEY)) return false;
  settings.Delete(LAUNCH_LAST_BATTLE_KEY);
  Services().BattleDataFactory()->LoadLastStoredBattle(
      {this, [this](const Setup::BattleInitialData* stored, GameConfigPointer battle) {
         if (!stored || !battle) return Close();
         Platform::SettingsStore& store = *Platform::Host::Current().Settings();
         if (store.Has(Setup::REPLAY_MOVES_KEY)) {
           store.SetText(Setup::REPLAY_MOVES_KEY, stored->MovesFile);
         }
         _vanticGameController->Init(*this, std::move(battle), BattleWithoutPreBattle);
       }});
  return true;
}

void BattlePanel::LaunchTestBattle() {
  GLog::Error("Battle need config of type VanticBattleGameConfig");
  GLog::Error("NO BATTLE GAME CONFIG: !!! LOADING DUMMY LEVEL !!!");
  _vanticGameController->Init(*this, MakeDummyBattle(Services()), BattleWithoutPreBattle);
}

bool BattlePanel::DEBUG_LaunchLastBattle() const {
  if (!DEBUG_LaunchToPanel()) return false;
  Platform::Host::Current().Settings()->SetInteger(LAUNCH_LAST_BATTLE_KEY, 1);
  return true;
}

bool BattlePanel::DEBUG_LaunchLastBattleWithReplay() const {
  if (!DEBUG_LaunchLastBattle()) return false;
  Platform::Host::Current().Settings()->SetText(Setup::REPLAY_MOVES_KEY, "");
  return true;
}

bool BattlePanel::IsHeroInstanceAllowedInCurrentBattle(const Model::IHeroInstance& hero) const {
  return _vanticGameController->IsHeroInstanceAllowedInCurrentBattle(hero);
}

void BattlePanel::OnSystemBackButtonPressed() {
  if (!AcceptsSystemBackButton()) return;
  if (_vanticGameController->IsInPreBattle()) {
    auto* const picker = _vanticGameController->FindPart<VanticPlayerHeroesInventory>();
    if (picker) picker->OnBackClick();
    return;
  }
  auto* const items = _vanticGameController->FindPart<VanticBattleConsumableItems>();
  if (items && items->IsPickingTargets()) return items->OnClickCancel();
  _vanticGameController->OnClickSettings();
}

void BattlePanel::Close() {
  Services().DataRoot()->HeroesTeams().SetCurrentTeamIndex(-1);
  PanelBehaviour::Close({this, [this](PanelInstance*) { OnClosed(); }});
}

// Ends the battle when the main screen opens, for example after a tip on the defeat screen, because
// the player can't return to the battle from there.
void BattlePanel::OnScreenLoaded(const IPanelsManager::PanelLoadedEventArgs& args) {
  if (args.LoadedPanel->Type() != PanelType::MainScreen || !_vanticGameController->Config()) return;
  Services().DataRoot()->HeroesTeams().SetCurrentTeamIndex(-1);
  OnClosed();
}

void BattlePanel::OnClosed() {
  _vanticGameController->UnloadUnusedAssets();
  Services().DataRoot()->HeroesTeams().NotifyHeroesInUse();
  AllowPopupsAndBanners();
}

// Allows level-up popups and quest banners again, which have to wait during a battle.
void BattlePanel::AllowPopupsAndBanners() {
  if (auto* const levels = Services().PlayerLevelUpPresenter()) levels->SetCanDisplayPopup(true);
  Ui::SetQuestBannersActive(true);
}

void BattlePanel::OnPanelHide() {
  PanelBehaviour::OnPanelHide();
  _vanticGameController->OnHide();
}

void BattlePanel::OnDestroyed() {
  // The battle's views are destroyed together with the panel, so only the records that are still to
  // be played must be dropped.
  if (_vanticGameController) _vanticGameController->VanticCommandsManager().Leave();
  AllowPopupsAndBanners();
  PanelBehaviour::OnDestroyed();
}

void BattleAnalyticsSender::Send() {
  const auto& config = _battlePanel->VanticGameController().Config();
  if (Event().empty() || !config) return;
  SendVisit(Base::Format("{0}_{1}", Event(), config->LevelType));
}

void BattleAnalyticsSender::Describe(Platform::Fields& fields) {
  AnalyticsScreensSender::Describe(fields);
  fields(FIELDS(_battlePanel));
}

}  // namespace Brannick::BattleScene
