#include "app/start/game_reload_popup.h"

#include <utility>

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"

namespace Brannick::App {
namespace {

const Platform::Registered<GameReloadPopup> registered;

}  // namespace

void GameReloadPopup::Show(const std::string& reloadMessage, std::function<void()> onContinue) {
  _onContinue = std::move(onContinue);
  _reasonLabel->SetText("Game had to reload: " + reloadMessage);
  Object().SetActive(true);
}

void GameReloadPopup::Hide() {
  Object().SetActive(false);
  if (const auto onContinue = std::exchange(_onContinue, {})) onContinue();
}

void GameReloadPopup::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_reasonLabel));
  fields.Press("OkButtonClicked", &GameReloadPopup::OkButtonClicked);
}

}  // namespace Brannick::App
