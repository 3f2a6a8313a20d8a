#include "battle/scene/screen/battle_panel.h"

#include <array>

#include "app/contract/service_locator.h"
#include "battle/engine/controllers/game_controllers.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "battle/setup/records/battle_game_config.h"
#include "battle/setup/start/battle_data_factory.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/picture/drawing.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "ui/toolkit/labels/text_setter.h"

namespace Brannick::BattleScene {

namespace {

using Platform::Vector2;

const Platform::Registered<BattleScenery, BattlePanel> registered;

}  // namespace

void BattleScenery::Draw(Platform::Drawing& drawing) const {
  const Platform::Rect area = Rectangle().Rect();
  const float alpha = drawing.Alpha();
  drawing.Add(Platform::Drawing::Box{.Area = area,
                                     .Top = {0.42F, 0.76F, 0.98F, 1},
                                     .Bottom = {0.86F, 0.95F, 0.98F, 1},
                                     .Alpha = alpha});
  const auto at = [&](float x, float y) {
    return Vector2{area.X + area.Width * x, area.Y + area.Height * y};
  };
  for (const float x : {0.12F, 0.45F, 0.82F}) {
    const std::array mountain{at(x - 0.24F, 0.3F), at(x, 0.72F), at(x + 0.24F, 0.3F)};
    drawing.Add(Platform::Drawing::Shape{mountain, {0.64F, 0.78F, 0.92F, alpha}});
    const std::array snow{at(x - 0.057F, 0.62F), at(x, 0.72F), at(x + 0.057F, 0.62F),
                          at(x + 0.01F, 0.65F)};
    drawing.Add(Platform::Drawing::Shape{snow, {1, 1, 1, alpha}});
  }
  const std::array hills{at(0, 0),        at(0, 0.4F),     at(0.15F, 0.44F), at(0.35F, 0.38F),
                         at(0.6F, 0.45F), at(0.8F, 0.39F), at(1, 0.43F),     at(1, 0)};
  drawing.Add(Platform::Drawing::Shape{hills, {0.48F, 0.78F, 0.4F, alpha}});
  const std::array meadow{at(0, 0),        at(0, 0.28F), at(0.3F, 0.33F),
                          at(0.7F, 0.26F), at(1, 0.31F), at(1, 0)};
  drawing.Add(Platform::Drawing::Shape{meadow, {0.35F, 0.66F, 0.31F, alpha}});
}

void BattlePanel::CustomAwake() {
  PanelBehaviour::CustomAwake();
  _vanticGameController->GameEnded().Add({this, &BattlePanel::OnGameEnded});
}

void BattlePanel::Describe(Platform::Fields& fields) {
  PanelBehaviour::Describe(fields);
  fields(FIELDS(_vanticGameController, _preBattle, _outcome, _outcomeTitle));
  fields.Press("StartFight", &BattlePanel::StartFight);
  fields.Press("LeaveBattle", &BattlePanel::LeaveBattle);
}

void BattlePanel::Setup(Setup::VanticBattleGameConfig& config) {
  const auto battle = SetupConfig()->Find<Setup::VanticBattleGameConfig>();
  if (!config.GameController) {
    GLog::Error("The battle screen needs a battle");
    Close();
    return;
  }
  // Who returns from another screen finds his fight as he left it.
  if (battle == _shownConfig.lock() && _vanticGameController->Config() &&
      !_vanticGameController->IsInPreBattle()) {
    return;
  }
  _shownConfig = battle;
  _isStarting = false;
  _preBattle->SetActive(true);
  _outcome->SetActive(false);
  _vanticGameController->InitPreBattle(battle);
}

void BattlePanel::StartFight() {
  const auto& config = _vanticGameController->Config();
  if (_isStarting || !config || !_vanticGameController->IsInPreBattle()) return;
  if (!config->BattleStartRequest) {
    ShowFight(config);
    return;
  }
  _isStarting = true;
  Send(config->BattleStartRequest->GetRequest(), {this, &BattlePanel::OnFightAnswered});
}

void BattlePanel::ShowFight(std::shared_ptr<Setup::VanticBattleGameConfig> fight) {
  _preBattle->SetActive(false);
  _vanticGameController->InitBattle(std::move(fight));
}

void BattlePanel::OnFightAnswered(const std::shared_ptr<FlatBuffersNetworkResponse>& answer) {
  _isStarting = false;
  const auto* const services = ServiceLocator();
  const auto preview = _vanticGameController->Config();
  if (!services || !preview || !answer) return;  // the player has read why not
  const auto fight = services->BattleDataFactory()->CreateBattle(
      {preview->LevelType, preview->LevelNo}, answer, false);
  if (!fight) {
    Toast("T_BATTLE_CANT_START");
    Close();
    return;
  }
  ShowFight(fight);
  if (fight->BattleStartRequirementsProvider) {
    fight->BattleStartRequirementsProvider->OnBattleStarted(*ServiceLocator());
  }
}

void BattlePanel::OnGameEnded(bool isWon) {
  const auto& config = _vanticGameController->Config();
  const auto& request =
      isWon ? config->BattleEndWinProviderRequest : config->BattleEndLoseProviderRequest;
  if (request) Send(request->GetRequest());
  StartRoutine(ShowOutcome(isWon));
}

Platform::Routine BattlePanel::ShowOutcome(bool isWon) {
  co_await Platform::WaitSeconds(0.5);
  _outcome->SetActive(true);
  _outcomeTitle->Setup(isWon ? "T_BATTLE_VICTORY" : "T_BATTLE_DEFEAT",
                       isWon ? "Victory!" : "Defeat");
  _outcomeTitle->SetTextNoParams();
}

void BattlePanel::LeaveBattle() {
  if (const auto& config = _vanticGameController->Config()) config->GameController->Abort();
  _vanticGameController->Leave();
  Close();
}

void BattlePanel::OnSystemBackButtonPressed() {
  if (AcceptsSystemBackButton()) LeaveBattle();
}

void BattlePanel::OnDestroyed() {
  if (_vanticGameController) _vanticGameController->VanticCommandsManager().Leave();
  PanelBehaviour::OnDestroyed();
}

}  // namespace Brannick::BattleScene
