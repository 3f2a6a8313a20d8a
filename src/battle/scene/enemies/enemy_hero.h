#pragma once

#include <string>

#include "battle/scene/heroes/hero_behaviour_base.h"
#include "framework/core/events/event_args.h"
#include "platform/math/vector.h"

namespace Ostrel::Vantic {
class HoldableOstrelButton;
}
namespace Platform {
class Animator;
class Label;
class SkeletonGraphic;
}  // namespace Platform
namespace Brannick::Ui {
class HeroSkeletonGraphicLoader;
}

namespace Brannick::BattleScene {

class AvatarMiddlePoint;
class ColorParticles;
class EnemyHeroDieBehaviour;
class HeroImageHitAnimator;
class TurnsLeftAnimator;
class VanticMarkedTarget;

// The view of an enemy, above the columns from which it can be hit. A tap marks it as the target,
// and holding it opens its tooltip.
class VanticEnemyHero : public VanticBattleHero {
 public:
  struct Options {
    bool IsBoss = false;
    bool UseHeroTemplates = false;  // true for another player's heroes
  };

  void Init(Battle::IBattleEnemyHero& enemy, BattleScene::VanticGameController& controller,
            Pool pool, const Options& options);
  // `size` covers all of the enemy's columns, and `standWidth` the part in which its figure stands.
  void SetSize(Platform::Vector2 size, float standWidth);
  void PlayShowAnimation();

  VanticHeroStat<int64_t>& AttackRate() { return _attackRate; }
  bool IsBoss() const { return _isBoss; }
  bool IsObstacle() const;
  bool IsGhost() const;
  Platform::Transform& MiddlePointTransform() const override;
  Platform::Transform& DropStartPosition() const { return MiddlePointTransform(); }
  float HitAnimationSpeed() const override;
  bool IsPlayingDeathAnimation() const override;
  void UpdateElementColor() override;
  void ReturnToPool() override;
  // Hides everything except the figure.
  void ShowDeath();
  void ShowRevival();

  void OnClick();
  void OnHoldBegin();
  void OnHoldEnd();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  // The layout of the plate, which is the panel with the enemy's bars and icons. In a narrow place,
  // the bars don't fit between the icons.
  enum class PlateShape : int32_t { Wide, Narrow, WithoutTurns, OfGhost };

  void OnSkeletonLoaded(const Ostrel::Core::EventArgs& args);
  void FitFigure();
  float OffsetIntoScreen(float width) const;
  float HeightBelowLegend(float width) const;
  void MoveStand(float offset) const;
  void Hover() const;
  // Shows or hides everything except the figure.
  void ShowPlateAndEffects(bool areShown) const;

  Platform::Handle<Platform::RectTransform> _stand;
  Platform::Handle<TurnsLeftAnimator> _turnsLeftAnimator;
  Platform::Handle<Platform::GameObject> _shadow;
  Platform::Handle<Platform::GameObject> _mist;  // ghosts have it instead of a shadow
  Platform::Handle<AvatarMiddlePoint> _avatarMiddlePointAvatar;
  Platform::Handle<Ui::HeroSkeletonGraphicLoader> _skeletonGraphicLoader;
  Platform::Handle<Platform::SkeletonGraphic> _skeletonGraphic;
  // Holds the figure. Scaled to 0 to hide it.
  Platform::Handle<Platform::RectTransform> _avatarParent;
  Platform::Handle<Platform::RectTransform> _head;  // numbers float above it
  Platform::Handle<HeroImageHitAnimator> _heroImageHitAnimator;
  Platform::Handle<Platform::GameObject> _plate;     // holds the bars
  Platform::Handle<ColorParticles> _colorParticles;  // around the figure's feet
  Platform::Handle<Ui::MultiSwitch> _isHighlightedBossSwitch;
  Platform::Handle<Ui::MultiSwitch> _heroStarsActiveSwitch;
  Platform::Handle<Ostrel::Vantic::HoldableOstrelButton> _button;
  Platform::Handle<Ui::MultiSwitch> _plateSwitch;
  float _narrowWidth = 140;
  float _smallestFigureWidth = 100;  // a figure may be this wide even if its place is narrower
  float _overlap = 1.3F;
  float _highlightedBossScale = 1.3F;

  // Set at run time, not by layouts.
  VanticHeroStat<int64_t> _attackRate;
  Platform::Handle<EnemyHeroDieBehaviour> _enemyDieBehaviour;
  bool _isBoss = false;
  bool _isHighlighted = false;
};

// Shows the turns until an enemy attacks, or that its skill is ready.
class TurnsLeftAnimator : public SceneObject {
 public:
  void Init(VanticEnemyHero& enemy);
  void SetLeftTurnsText(int64_t maximum, int64_t turnsLeft);
  void Leave();
  void Describe(Platform::Fields& fields) override;

 private:
  bool CanUseSkill(const Battle::CommandCanUseSkill& command);

  Platform::Handle<Platform::Label> _turnsLeftText;
  Platform::Handle<Platform::GameObject> _attackingIcon;
  Platform::Handle<Platform::GameObject> _specialSkillIcon;
  Platform::Handle<Ui::MultiSwitch> _readyToAttackSwitch;

  // Set at run time, not by layouts.
  Platform::Handle<VanticEnemyHero> _hero;
  NewestRecord _newest;
  bool _isSkillReady = false;
};

}  // namespace Brannick::BattleScene
