#pragma once

#include <cstdint>

#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"

namespace Platform {
class SkeletonGraphic;
}

namespace Brannick::BattleScene {

// The figure of a hero, large, while his skill shows.
class DisplayHeroSkillEffect : public SceneObject {
 public:
  // Hidden until the figure is there, and without one.
  void Init(int32_t heroId);
  void ResetValues();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  Platform::Handle<Platform::SkeletonGraphic> _skeletonAnimation;

  // At run time.
  int32_t _heroId = 0;  // whom it shows or awaits
};

}  // namespace Brannick::BattleScene
