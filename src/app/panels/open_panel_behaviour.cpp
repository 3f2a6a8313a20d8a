#include "app/panels/open_panel_behaviour.h"

#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "ui/toolkit/audio/play_audio.h"

namespace Brannick::App {
namespace {

const Platform::Registered<OpenPanelBehaviour> registered;

}  // namespace

void OpenPanelBehaviour::OpenPanel() {
  const auto* const services = ServiceLocator();
  if (!services || !services->PanelsManager()) return;
  IPanelsManager& panels = *services->PanelsManager();
  if (panels.PanelsOpenGuard().IsPanelLocked(_panelType, true)) return;
  if (_sound) _sound->Play();
  panels.Open(_panelType);
}

void OpenPanelBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_panelType));
  fields.Optional(FIELDS(_sound));
  fields.Press("OpenPanel", &OpenPanelBehaviour::OpenPanel);
}

}  // namespace Brannick::App
