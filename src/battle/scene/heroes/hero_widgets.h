#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/contract/scene_object.h"
#include "base/callback.h"
#include "battle/engine/core/element_color.h"
#include "battle/scene/forward.h"
#include "platform/animation/curve.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"

namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Platform {
class Material;
class SkeletonGraphic;
class Sprite;
class Transform;
}  // namespace Platform

namespace Brannick::BattleScene {

std::shared_ptr<Platform::Sprite> ElementSprite(Battle::ElementColor color);

// A bar with a paler one behind it. When the value falls, the bar jumps to it and the paler one
// follows. When the value rises, the paler one jumps and the bar follows.
class HeroBarAnimator : public ExtendedBehaviour {
 public:
  void Init(double maximum, double current);
  void SetBar(double maximum, double current);
  static float CalculateScaleX(double maximum, double current) {
    return maximum > 0 ? static_cast<float>(current / maximum) : 0;
  }
  // Mana is a sum of fractions and may miss the maximum by a rounding error.
  static bool IsFull(double maximum, double current) { return maximum - current < 1e-3; }
  void Describe(Platform::Fields& fields) override;

 private:
  void ShowGap(double maximum, double current) const;

  Platform::Handle<Platform::Transform> _fillTransparent;
  Platform::Handle<Platform::Transform> _fillTransform;
  // Hides the end of the bar until the value reaches its maximum, so that a nearly full bar doesn't
  // look full. Null for bars that don't need this.
  Platform::Handle<Platform::Transform> _gap;
  float _animationDuration = 2;
  Platform::Curve _animationCurve = Platform::Curve::Linear();

  // Set at run time, not by layouts.
  double _prevValue = 0;
};

// Animates the attacks of a figure and the hits that it takes.
class HeroHitAnimatorBase : public SceneObject {
 public:
  using Action = Base::Callback<void()>;
  virtual void AnimateHit(float speed) = 0;
  // `onFinishOnce` is called when the blow lands.
  virtual void AnimateAttack(Action onFinishOnce, float speed) = 0;
};

// Animates a figure, which is a skeleton or an image. It flashes when it is hit, and a skeleton
// also moves.
class HeroImageHitAnimator : public HeroHitAnimatorBase {
 public:
  void AnimateHit(float speed) override;
  void AnimateAttack(Action onFinishOnce, float speed) override;
  void AnimateDeath(Action onFinishOnce);
  void AnimateAppearance();
  // Returns to the idle animation of a living figure.
  void Rest();
  void SetGhost(bool isGhost);
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Routine Play(std::string motion, float speed);
  Platform::Routine PlayAttack(Action onFinishOnce, float speed);
  Platform::Routine PlayDeath(Action onFinishOnce);
  void Move(const std::string& motion, float speed, bool isLooping);
  void ShowBlack(const Platform::Color& color);
  Platform::Material& Material();

  Platform::Handle<Platform::SkeletonGraphic> _skeleton;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _image;
  Platform::Color _hitColor{0.85F, 0.3F, 0.2F, 1};
  float _attackSeconds = 0.3F;  // from the start of an attack until the blow lands
  float _deathSeconds = 0.6F;

  // Set at run time, not by layouts.
  std::shared_ptr<Platform::Material> _material;
  Platform::Color _blackColor{0, 0, 0, 1};
  bool _isDead = false;
};

// Finds the point of a figure at which attacks and skills aim.
class AvatarMiddlePoint : public ExtendedBehaviour {
 public:
  // Returns the first visible middle point, or this component's own transform if there is none.
  Platform::Transform& GetMiddlePoint() const;
  void Describe(Platform::Fields& fields) override;

 private:
  std::vector<Platform::Handle<Platform::Transform>> _middlePoints;
};

}  // namespace Brannick::BattleScene
