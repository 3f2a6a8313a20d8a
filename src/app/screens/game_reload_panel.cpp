#include "app/screens/game_reload_panel.h"

#include "app/contract/application_controller.h"
#include "app/contract/service_locator.h"
#include "framework/core/kernel/code_statics.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "platform/ui/sorting.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::App {
namespace {

const Platform::Registered<GameReloadPanel> registered;

}  // namespace

void GameReloadPanel::Setup(GameReloadPanelConfig& config) {
  _messageLabel->SetText(config.Message);
  if (_errorLogSwitch) _errorLogSwitch->SetState(Ostrel::Core::CodeStatics::IsDevelopmentBuild());
  if (_messageLabel->Text().empty()) return OkButtonClicked();
  _messageSwitch->SetState(true);
}

void GameReloadPanel::OkButtonClicked() {
  _messageSwitch->SetState(false);
  Services().ApplicationController()->ReloadGame(_messageLabel->Text(), true);
}

bool GameReloadPanel::SetSortingLayerID(int) {
  PanelBehaviour::SetSortingLayerID(Platform::SortingLayers::Current().IdOf(_sortingLayerName));
  return false;
}

void GameReloadPanel::Describe(Platform::Fields& fields) {
  PanelBehaviour::Describe(fields);
  fields(FIELDS(_messageLabel, _messageSwitch, _errorLogSwitch, _sortingLayerName));
  fields.Press("OkButtonClicked", &GameReloadPanel::OkButtonClicked);
}

}  // namespace Brannick::App
