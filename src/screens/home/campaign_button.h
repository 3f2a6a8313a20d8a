#pragma once

#include <memory>
#include <vector>

#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"

namespace Brannick::Model {
class EnemyTemplate;
}

namespace Brannick::Ui {

class EnemyInstanceCard;
class MultiSwitch;
class TextSetter;

// The way into the next battle of the campaign, with what awaits the player there.
class ButtonCampaign : public SceneObject {
 public:
  void OnClick();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  void Setup();
  // Bosses come first.
  void ShowEnemies(std::vector<std::shared_ptr<Model::EnemyTemplate>> enemies);

  Platform::Handle<TextSetter> _currentLevelText;
  std::vector<Platform::Handle<EnemyInstanceCard>> _enemies;
};

}  // namespace Brannick::Ui
