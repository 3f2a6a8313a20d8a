#pragma once

#include <string>

#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"

namespace Platform {
class Label;
}
namespace Brannick::Ui {
class MultiSwitch;
}

namespace Brannick::App {

// Asks the player at the first start to accept the privacy policy.
class PrivacyPolicyAcceptPanel : public SceneObject {
 public:
  void ChangeActive(bool isShown);
  void OnClickAccept();
  void OnClickRead();

  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Ui::MultiSwitch> _visibleSwitch;
  std::string _policyLink;
  Platform::Handle<Platform::Label> _address;
};

}  // namespace Brannick::App
