#pragma once

#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"

namespace Brannick::Ui {

class TextSetter;

// The way into the next battle of the campaign.
class ButtonCampaign : public SceneObject {
 public:
  void OnClick();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  void Setup();

  Platform::Handle<TextSetter> _currentLevelText;
};

}  // namespace Brannick::Ui
