#include "app/contract/panel_type.h"
#include "app/contract/panels_manager.h"
#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/handle.h"
#include "ui/toolkit/audio/play_audio.h"

namespace Brannick::App {
namespace {

// Opens a screen when a button is pressed.
class OpenPanelBehaviour : public SceneObject {
 public:
  void OpenPanel();

  void Describe(Platform::Fields& fields) override;

 private:
  PanelType _panelType = PanelType::Unknown;
  Platform::Handle<Ui::PlayAudio> _sound;
};

const Platform::Registered<OpenPanelBehaviour> registered;

}  // namespace

void OpenPanelBehaviour::OpenPanel() {
  IPanelsManager& panels = *Services().PanelsManager();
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
