#pragma once

#include <cstdint>

#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"

namespace Platform {
class SkeletonGraphic;
}

namespace Brannick::BattleScene {

// Shows a large figure of a hero while his skill is displayed.
class DisplayHeroSkillEffect : public SceneObject {
 public:
  // The figure stays hidden until it is loaded.
  void Init(int32_t heroId);
  void ResetValues();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  Platform::Handle<Platform::SkeletonGraphic> _skeletonAnimation;

  // Set at run time, not by layouts.
  int32_t _heroId = 0;  // the hero who is shown or loading; 0 for none
};

}  // namespace Brannick::BattleScene
