#pragma once

#include "app/contract/scene_object.h"
#include "data/tables/static/levels.h"
#include "platform/scene/handle.h"

namespace Platform {
class Label;
}

namespace Brannick::App {

// A button that starts the player's next level of the type `_type`. It is only visible in
// development builds.
class TestLevelsButton : public SceneObject {
 public:
  void OnClick();

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomStart() override;
  void CustomOnEnable() override;

 private:
  void Setup();

  Platform::Handle<Platform::Label> _text;
  Tables::LevelType _type = Tables::LevelType::TestingBlast;
  bool _showAlert = false;
};

}  // namespace Brannick::App
