#include "battle/scene/heroes/hero_widgets.h"

#include <algorithm>

#include "base/text.h"
#include "framework/core/engine/ostrel_image.h"
#include "platform/animation/tweens.h"
#include "platform/effects/material.h"
#include "platform/effects/skeleton_graphic.h"
#include "platform/effects/texture.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"

namespace Brannick::BattleScene {
namespace {

const Platform::Registered<HeroBarAnimator, HeroHitAnimatorBase, HeroImageHitAnimator,
                           AvatarMiddlePoint>
    registered;

void ScaleX(Platform::Transform& transform, float x) {
  const Platform::Vector3& scale = transform.LocalScale();
  transform.SetLocalScale({x, scale.Y, scale.Z});
}

}  // namespace

std::shared_ptr<Platform::Sprite> ElementSprite(Battle::ElementColor color) {
  return Platform::NamedAssets::Get<Platform::Sprite>(Base::ToLower(Base::EnumName(color)));
}

void HeroBarAnimator::Init(double maximum, double current) {
  _prevValue = current;
  ShowGap(maximum, current);
  for (const auto& bar : {_fillTransparent, _fillTransform}) {
    Platform::Tween::KillAllOf(*bar);
    ScaleX(*bar, CalculateScaleX(maximum, current));
  }
}

void HeroBarAnimator::SetBar(double maximum, double current) {
  if (std::abs(current - _prevValue) < 1e-6) return;
  Platform::Transform* follows = _fillTransparent.Get();
  Platform::Transform* jumps = _fillTransform.Get();
  if (current > _prevValue) std::swap(follows, jumps);
  _prevValue = current;
  ShowGap(maximum, current);
  const float part = CalculateScaleX(maximum, current);
  for (Platform::Transform* const bar : {follows, jumps})
    Platform::Tween::KillAllOf(*bar);
  ScaleX(*jumps, part);
  Platform::Tweens::ScaleX(*follows, part, _animationDuration).SetEase(_animationCurve);
}

void HeroBarAnimator::ShowGap(double maximum, double current) const {
  if (_gap) _gap->Object().SetActive(!IsFull(maximum, current));
}

void HeroBarAnimator::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_fillTransparent, _fillTransform, _animationDuration, _animationCurve));
  fields.Optional(FIELDS(_gap));
}

Platform::Material& HeroImageHitAnimator::Material() {
  if (!_material) {
    _material = std::make_shared<Platform::Material>();
    if (_skeleton) _skeleton->SetMaterial(_material);
    if (_image) _image->SetMaterial(_material);
  }
  return *_material;
}

void HeroImageHitAnimator::ShowBlack(const Platform::Color& color) {
  _blackColor = color;
  Material().SetColor("_Black", color);
}

void HeroImageHitAnimator::Move(const std::string& motion, float speed, bool isLooping) {
  if (!_skeleton) return;
  _skeleton->SetAnimation(motion, isLooping);
  _skeleton->SetTimeScale(speed);
}

void HeroImageHitAnimator::AnimateHit(float speed) {
  if (_isDead) return;
  StopRoutines();
  Platform::Tween::KillAllOf(*this);
  ShowBlack(_hitColor);
  Platform::Tween::Property(
      *this, [](const HeroImageHitAnimator& from) { return from._blackColor; },
      [](HeroImageHitAnimator& to, const Platform::Color& color) { to.ShowBlack(color); },
      {0, 0, 0, 1}, 0.35F / speed);
  StartRoutine(Play("hit", speed));
}

void HeroImageHitAnimator::AnimateAttack(Action onFinishOnce, float speed) {
  if (_isDead) return;
  StopRoutines();
  StartRoutine(PlayAttack(std::move(onFinishOnce), speed));
}

void HeroImageHitAnimator::AnimateDeath(Action onFinishOnce) {
  StopRoutines();
  _isDead = true;
  StartRoutine(PlayDeath(std::move(onFinishOnce)));
}

void HeroImageHitAnimator::AnimateAppearance() {
  Platform::Transform& figure = Transform();
  Platform::Tween::KillAllOf(figure);
  figure.SetLocalScale({0.4F, 0.4F, 1});
  Platform::Tweens::Scale(figure, 1, 0.25F).SetEase(Platform::Ease::OutBack);
}

Platform::Routine HeroImageHitAnimator::Play(std::string motion, float speed) {
  Move(motion, speed, false);
  const auto& data = _skeleton ? _skeleton->Data() : nullptr;
  const auto* const found = data ? data->FindMotion(motion) : nullptr;
  co_await Platform::WaitSeconds(found ? found->Duration / speed : 0);
  Move("idle", 1, true);
}

Platform::Routine HeroImageHitAnimator::PlayAttack(Action onFinishOnce, float speed) {
  Move("attack", speed, false);
  co_await Platform::WaitSeconds(_attackSeconds / speed);
  onFinishOnce();
  co_await Platform::WaitSeconds(_attackSeconds / speed);
  Move("idle", 1, true);
}

Platform::Routine HeroImageHitAnimator::PlayDeath(Action onFinishOnce) {
  Move("death", 1 / _deathSeconds, false);
  Platform::Tweens::Scale(Transform(), 0.85F, _deathSeconds);
  co_await Platform::WaitSeconds(_deathSeconds);
  onFinishOnce();
}

void HeroImageHitAnimator::Rest() {
  StopRoutines();
  Platform::Tween::KillAllOf(*this);
  Platform::Tween::KillAllOf(Transform());
  Transform().SetLocalScale({1, 1, 1});
  ShowBlack({0, 0, 0, 1});
  _isDead = false;
  Move("idle", 1, true);
}

void HeroImageHitAnimator::SetGhost(bool isGhost) {
  Material().SetFloat("_GrayscaleEffectAmount", isGhost ? 0.8F : 0);
  const Platform::Color color =
      isGhost ? Platform::Color{0.78F, 0.95F, 1, 0.5F} : Platform::Color{};
  if (_skeleton) _skeleton->SetColor(color);
  if (_image) _image->SetColor(color);
}

void HeroImageHitAnimator::Describe(Platform::Fields& fields) {
  HeroHitAnimatorBase::Describe(fields);
  fields.Optional(FIELDS(_skeleton, _image));
  fields(FIELDS(_hitColor, _attackSeconds, _deathSeconds));
}

Platform::Transform& AvatarMiddlePoint::GetMiddlePoint() const {
  const auto seen = std::ranges::find_if(_middlePoints, [](const auto& point) {
    return point && point->Object().IsActiveInHierarchy();
  });
  return seen == _middlePoints.end() ? Transform() : **seen;
}

void AvatarMiddlePoint::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.Optional(FIELDS(_middlePoints));
}

}  // namespace Brannick::BattleScene
