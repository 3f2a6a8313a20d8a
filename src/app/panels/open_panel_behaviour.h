#pragma once

#include "app/contract/panel_type.h"
#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"

namespace Brannick::Ui {
class PlayAudio;
}

namespace Brannick::App {

// A button's way to a screen.
class OpenPanelBehaviour : public SceneObject {
 public:
  void OpenPanel();

  void Describe(Platform::Fields& fields) override;

 private:
  PanelType _panelType = PanelType::Unknown;
  Platform::Handle<Ui::PlayAudio> _sound;
};

}  // namespace Brannick::App
