#pragma once

#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"

namespace Platform {
class Label;
}
namespace Brannick::Data {
class DataUpdatedEventArgs;
}
namespace Brannick::Ui {
class MultiSwitch;
}

namespace Brannick::App {

// The upper part of the main screen: who the player is, and ways to other places.
class TopMenu : public SceneObject {
 public:
  void OnNameEditButtonPressed();
  void OnClickAddGems();

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomStart() override;

 private:
  void OnDataUpdated(const Data::DataUpdatedEventArgs& args);
  void ShowName() const;

  Platform::Handle<Platform::Label> _nameLabel;
  Platform::Handle<Ui::MultiSwitch> _offersSwitch;
};

}  // namespace Brannick::App
