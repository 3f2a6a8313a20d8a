#include "battle/setup/start/battle_data_factory.h"

#include <exception>
#include <stdexcept>

#include "app/contract/client_configs.h"
#include "app/contract/panel_instance.h"
#include "app/contract/panels_manager.h"
#include "app/contract/send.h"
#include "app/contract/service_locator.h"
#include "app/contract/tutorial_state.h"
#include "base/format.h"
#include "base/number_text.h"
#include "battle/setup/kinds/arena_battle.h"
#include "battle/setup/kinds/event_battles.h"
#include "battle/setup/kinds/tower_battles.h"
#include "battle/setup/records/battle_game_config.h"
#include "battle/setup/start/last_battle.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/root/player_login_manager.h"
#include "data/tables/static/game_settings.h"
#include "model/levels/level_types.h"
#include "model/player/current_player_services.h"
#include "services/log/glog.h"

namespace Brannick::Setup {
namespace {

using Tables::LevelType;

bool ReadFlag(const BattleParameters& parameters) {
  const bool* const flag = parameters.empty() ? nullptr : std::get_if<bool>(&parameters[0]);
  return flag && *flag;
}

// Returns nullopt if no opponent is given, and 0 if his id can't be read.
std::optional<int64_t> ReadOpponent(const BattleParameters& parameters) {
  if (parameters.empty()) return std::nullopt;
  const auto* const text = std::get_if<std::string>(&parameters[0]);
  return text ? Base::ParseWhole<int64_t>(*text).value_or(0) : 0;
}

std::string DescribeRefusal(const BattleInitializationData& battle) {
  return Base::Format(
      "Received battle data from server is incorrect.\nLEVEL_TYPE: {0} LEVEL_NO: {1}",
      battle.LevelType, battle.LevelNo);
}

}  // namespace

void BattleDataFactory::GoToBattlePanel(LevelType levelType, uint16_t levelNo,
                                        BattleStartingCallback battleStartingCallback,
                                        BattleParameters additionalParameters) {
  RequestBattleStart({levelType, levelNo, std::move(additionalParameters)},
                     std::move(battleStartingCallback));
}

void BattleDataFactory::RequestBattleStart(BattleInitializationData battle,
                                           BattleStartingCallback battleStartingCallback) {
  _mostRecentBattleInitData = std::move(battle);
  _mostRecentBattleStartingCallback = std::move(battleStartingCallback);
  RequestLastBattleRestart();
}

void BattleDataFactory::GoToLastBattlePanel() {
  if (_mostRecentBattleInitData) RequestLastBattleRestart();
}

void BattleDataFactory::RequestLastBattleRestart() {
  // This is a copy, because the player may ask for another battle before the server has answered.
  const BattleInitializationData battle = *_mostRecentBattleInitData;
  const auto kind = GetBattleConfig(battle.LevelType, battle.AdditionalParameters);
  if (!kind) {
    GLog::Error(Base::Format("There are no battles of LEVEL_TYPE: {0}", battle.LevelType));
    return _mostRecentBattleStartingCallback(nullptr);
  }
  Send(_services, Liveness(),
       kind->GetBattleStartRequestProvider(battle.LevelNo, true)->GetRequest())
      .Then([this, battle, callback = _mostRecentBattleStartingCallback](const auto& response) {
        ResponseReceived(battle, callback, response);
      })
      .Else([callback = _mostRecentBattleStartingCallback] { callback(nullptr); });
}

void BattleDataFactory::ResponseReceived(const BattleInitializationData& battle,
                                         const BattleStartingCallback& callback,
                                         const FlatBuffersNetworkResponse& response) {
  GLog::Info(Base::Format("Starting battle on LEVEL_TYPE: {0} LEVEL_NO: {1}", battle.LevelType,
                          battle.LevelNo));
  auto* const panels = _services.PanelsManager();
  auto config = TryCreateBattle(battle, response, true);
  if (!config) {
    GLog::Exception(std::make_exception_ptr(std::runtime_error(DescribeRefusal(battle))));
    if (panels) panels->Toast("T_BATTLE_CANT_START");
  }
  if (!config || !panels) return callback(nullptr);
  panels->Open(std::move(config), {.OnLoaded = [callback](PanelInstance* panel) {
                 callback(panel ? panel->PanelBehaviour() : nullptr);
               }});
}

std::shared_ptr<VanticBattleGameConfig> BattleDataFactory::CreateBattle(
    const BattleInitializationData& battle, const FlatBuffersNetworkResponse& response,
    bool isPreBattle) const {
  auto config = TryCreateBattle(battle, response, isPreBattle);
  if (!config) GLog::Error(DescribeRefusal(battle));
  return config;
}

std::shared_ptr<VanticBattleGameConfig> BattleDataFactory::TryCreateBattle(
    const BattleInitializationData& battle, const FlatBuffersNetworkResponse& response,
    bool isPreBattle) const {
  // If the answer contains no battle, the data root still has the previous one.
  if (!response.WasTypeUpdated<Tables::BattleSetup>()) return nullptr;
  const auto kind = GetBattleConfig(battle.LevelType, battle.AdditionalParameters);
  return kind ? kind->CreateBattleConfig(battle.LevelNo, true, isPreBattle) : nullptr;
}

int32_t BattleDataFactory::GetTeamId(LevelType levelType) const {
  const auto settings = _services.DataRoot()->LevelTypesCache().Find(levelType);
  return settings ? settings->Data().HeroTeamNo() : 1;
}

int32_t BattleDataFactory::GetAutoBattleState() const {
  const bool isSaved = _services.DataRoot()->GameSettings().AutoBattleSaveState() == 1;
  return isSaved && !IsTutorialActive() ? _services.LocalData()->AutoBattleState().Get() : -1;
}

bool BattleDataFactory::IsTutorialActive() const {
  return Brannick::IsTutorialActive(_services);
}

std::unique_ptr<BattleDataDefault> BattleDataFactory::GetBattleConfig(
    LevelType levelType, const BattleParameters& additionalParameters) const {
  return GetBattleConfig({.DataRoot = *_services.DataRoot(),
                          .FactoryGridItems = *_services.FactoryGridItems(),
                          .LoginManager = _services.LoginManager(),
                          .ClientConfigs = _services.ClientConfigs(),
                          .FileStorage = _services.FileStorage(),
                          .IsTutorialActive = IsTutorialActive(),
                          .AutoBattleState = GetAutoBattleState(),
                          .TeamNo = GetTeamId(levelType)},
                         levelType, additionalParameters);
}

std::unique_ptr<BattleDataDefault> BattleDataFactory::GetBattleConfig(
    BattleDataParts parts, LevelType levelType, const BattleParameters& parameters) const {
  const auto* const player = _services.CurrentPlayer();
  const uint64_t eventId = player ? player->CurrentBattleEventId().value_or(0) : 0;
  switch (levelType) {
    case LevelType::Campaign:
    case LevelType::ExpeditionElixir:
    case LevelType::ExpeditionGem:
    case LevelType::ExpeditionGold:
    case LevelType::ExpeditionBattleItems:
    case LevelType::ExpeditionHeroShards:
    case LevelType::Testing:
    case LevelType::TestingBlast:
    case LevelType::Tutorial:
      return std::make_unique<BattleDataDefault>(std::move(parts), levelType, ReadFlag(parameters));
    case LevelType::Tower:
      return std::make_unique<BattleDataTower>(std::move(parts));
    case LevelType::PvP:
      return std::make_unique<BattleDataPvP>(std::move(parts), ReadOpponent(parameters));
    case LevelType::GhostTower:
      return std::make_unique<BattleDataGhostTower>(std::move(parts));
    case LevelType::Event:
    case LevelType::NewbieEventCollect:
      return std::make_unique<BattleDataEvent>(std::move(parts), levelType, eventId);
    case LevelType::EventBestScore:
    case LevelType::NewbieEventBestScore:
      return std::make_unique<BattleDataBestScoreEvent>(std::move(parts), levelType, eventId);
    default:
      return nullptr;
  }
}

void BattleDataFactory::LoadLastStoredBattle(const StoredBattleCallback& onFinish) const {
  const auto dataRoot = std::make_shared<Data::DataRoot>();
  dataRoot->SetLocalization(_services.DataRoot()->Localization());
  std::optional<BattleInitialData> stored;
  try {
    stored = LoadBattle(*dataRoot, *_services.FileStorage());
  } catch (const std::exception& error) {
    GLog::Error(Base::Format("Can't load the stored battle: {0}", error.what()));
  }
  std::shared_ptr<VanticBattleGameConfig> config;
  if (stored) {
    const auto kind = GetBattleConfig({.DataRoot = *dataRoot,
                                       .FactoryGridItems = *_services.FactoryGridItems(),
                                       .ClientConfigs = _services.ClientConfigs(),
                                       .IsTutorialActive = IsTutorialActive(),
                                       .TeamNo = GetTeamId(stored->LevelType)},
                                      stored->LevelType, {});
    if (kind) config = kind->CreateBattleConfig(stored->LevelNo, false, false);
    if (config) config->OwnDataRoot = dataRoot;
  }
  if (onFinish) onFinish(stored ? &*stored : nullptr, std::move(config));
}

}  // namespace Brannick::Setup
