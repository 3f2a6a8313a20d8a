#include "app/start/game_reload_popup.h"

#include <utility>

#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "framework/core/utils/string_extensions.h"
#include "model/texts/localization.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/label.h"

namespace Brannick::App {
namespace {

using Ostrel::Core::Utils::StringExtensions::SafeFormat;

const Platform::Registered<GameReloadPopup> registered;

}  // namespace

void GameReloadPopup::Show(const std::string& reloadMessage, Base::Callback<void()> onContinue) {
  _onContinue = std::move(onContinue);
  const auto* const services = SceneObject::ServiceLocator();
  Model::Localization* const texts = services ? services->Localization() : nullptr;
  const auto format = texts ? texts->TryTranslate("T_GAME_RELOAD_REASON") : std::nullopt;
  _reasonLabel->SetText(SafeFormat(format.value_or("Game had to reload: {0}"), {reloadMessage}));
  _progress->SetAlpha(0);
  Object().SetActive(true);
}

void GameReloadPopup::Hide() {
  Object().SetActive(false);
  _progress->SetAlpha(1);
  if (const auto onContinue = std::exchange(_onContinue, {})) onContinue();
}

void GameReloadPopup::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_reasonLabel, _progress));
  fields.Press("OkButtonClicked", &GameReloadPopup::OkButtonClicked);
}

}  // namespace Brannick::App
