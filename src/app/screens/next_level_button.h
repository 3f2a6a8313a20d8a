#pragma once

#include "app/contract/scene_object.h"

namespace Brannick::App {

// Opens the battle of the next level of the campaign.
class NextLevelButton : public SceneObject {
 public:
  void OnClick();

  void Describe(Platform::Fields& fields) override;
};

}  // namespace Brannick::App
