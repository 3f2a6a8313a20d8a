/*
 * Turns the elapsed share of an animation into its progress, by a formula chosen when the object
 * is created. EasedValue picks the static method for the stored type and passes it the rate or the
 * curve if it needs one. The static methods keep no state and can also be called directly. Input
 * isn't clamped here, so each formula decides what happens outside 0 to 1, and the Back and
 * Elastic types can leave that range even for input within it.
 */
#include "framework/core/engine/tween_easing.h"

#include <cmath>
#include <numbers>
#include <utility>

namespace Ostrel::Vantic {
namespace {

constexpr float kPi = std::numbers::pi_v<float>;
constexpr float kTwoPi = 2 * kPi;
constexpr float kHalfPi = kPi / 2;

// These factors determine how far BackIn and BackOut overshoot, and how far BackInOut overshoots at
// both ends.
constexpr float kOvershoot = 1.70158F;
// BackInOut halves each of its two parts. The larger factor makes up for that, so it overshoots by
// about 0.1, as BackIn and BackOut do.
constexpr float kOvershootInOut = kOvershoot * 1.525F;

// False at both ends and outside them. The Elastic and Bounce methods then return `t` itself,
// which makes 0 and 1 exact: the formula of EaseElasticIn, for instance, wouldn't give exactly 0
// at the start.
constexpr bool IsUnderWay(float t) {
  return t > 0 && t < 1;
}

float PowerOfTwo(float exponent) {
  return std::pow(2.0F, exponent);
}

}  // namespace

TweenEasing::TweenEasing(EasingType method, float timeRate, std::optional<Platform::Curve> curve)
    : _method(method), _timeRate(timeRate), _curve(std::move(curve)) {}

TweenEasing TweenEasing::CreateSimple(EasingType method, float timeRate) {
  return {method, timeRate, std::nullopt};
}

TweenEasing TweenEasing::CreateFromCurve(std::optional<Platform::Curve> curve) {
  return {EasingType::AnimationCurve, 1, std::move(curve)};
}

float TweenEasing::EasedValue(float timeNormalized) const {
  const float t = timeNormalized;
  switch (_method) {
    case EasingType::Linear:
      return EaseLinear(t);
    case EasingType::EaseIn:
      return EaseIn(t, _timeRate);
    case EasingType::EaseOut:
      return EaseOut(t, _timeRate);
    case EasingType::EaseInOut:
      return EaseInOut(t, _timeRate);
    case EasingType::ElasticIn:
      return EaseElasticIn(t, _timeRate);
    case EasingType::ElasticOut:
      return EaseElasticOut(t, _timeRate);
    case EasingType::ElasticInOut:
      return EaseElasticInOut(t, _timeRate);
    case EasingType::BounceIn:
      return EaseBounceIn(t);
    case EasingType::BounceOut:
      return EaseBounceOut(t);
    case EasingType::BounceInOut:
      return EaseBounceInOut(t);
    case EasingType::BackIn:
      return EaseBackIn(t);
    case EasingType::BackOut:
      return EaseBackOut(t);
    case EasingType::BackInOut:
      return EaseBackInOut(t);
    case EasingType::SineIn:
      return EaseSineIn(t);
    case EasingType::SineOut:
      return EaseSineOut(t);
    case EasingType::SineInOut:
      return EaseSineInOut(t);
    case EasingType::ExponentialIn:
      return EaseExponentialIn(t, _timeRate);
    case EasingType::ExponentialOut:
      return EaseExponentialOut(t, _timeRate);
    case EasingType::ExponentialInOut:
      return EaseExponentialInOut(t, _timeRate);
    case EasingType::AnimationCurve:
      return EaseAnimationCurve(t, _curve);
  }
  // Reached only if `_method` holds a value outside the enum; the animation then counts as
  // finished.
  return 1;
}

float TweenEasing::EaseIn(float t, float rate) {
  return std::pow(t, rate);
}

float TweenEasing::EaseOut(float t, float rate) {
  // The inverse of EaseIn: with rate 2, 0.25 becomes 0.5. A rate of 0 has no reciprocal and is
  // handled apart.
  return rate == 0 ? 1 : std::pow(t, 1 / rate);
}

float TweenEasing::EaseInOut(float t, float rate) {
  const float u = 2 * t;
  // Two mirrored halves that meet at 0.5. With rate 2, a `t` of 0.25 gives 0.5 * 0.5^2 = 0.125,
  // and 0.75 gives 1 - 0.125 = 0.875.
  return u < 1 ? 0.5F * std::pow(u, rate) : 1 - 0.5F * std::pow(2 - u, rate);
}

float TweenEasing::EaseElasticIn(float t, float period) {
  if (!IsUnderWay(t)) return t;
  return -PowerOfTwo(10 * (t - 1)) * std::sin((t - 1 - period / 4) * kTwoPi / period);
}

float TweenEasing::EaseElasticOut(float t, float period) {
  if (!IsUnderWay(t)) return t;
  return PowerOfTwo(-10 * t) * std::sin((t - period / 4) * kTwoPi / period) + 1;
}

float TweenEasing::EaseElasticInOut(float t, float period) {
  if (!IsUnderWay(t)) return t;
  // The next lines divide by the period.
  if (period == 0) period = 0.45F;
  const float u = 2 * t - 1;
  const float swing = std::sin((u - period / 4) * kTwoPi / period);
  // At the middle `u` is 0 and `swing` is sin(-pi / 2) = -1, so both branches give 0.5 and join
  // without a jump.
  return u < 0 ? -0.5F * PowerOfTwo(10 * u) * swing : 0.5F * PowerOfTwo(-10 * u) * swing + 1;
}

float TweenEasing::EaseBounceIn(float t) {
  // BounceTime played backwards and upside down, so the small bounces come first.
  return IsUnderWay(t) ? 1 - BounceTime(1 - t) : t;
}

float TweenEasing::EaseBounceOut(float t) {
  return IsUnderWay(t) ? BounceTime(t) : t;
}

float TweenEasing::EaseBounceInOut(float t) {
  if (!IsUnderWay(t)) return t;
  return t < 0.5F ? 0.5F * (1 - BounceTime(1 - 2 * t)) : 0.5F * BounceTime(2 * t - 1) + 0.5F;
}

float TweenEasing::EaseBackIn(float t) {
  // Negative until `t` passes kOvershoot / (kOvershoot + 1), about 0.63: the value first moves
  // backwards, to about -0.1.
  return t * t * ((kOvershoot + 1) * t - kOvershoot);
}

float TweenEasing::EaseBackOut(float t) {
  const float u = t - 1;
  return u * u * ((kOvershoot + 1) * u + kOvershoot) + 1;
}

float TweenEasing::EaseBackInOut(float t) {
  const float u = 2 * t;
  if (u < 1) return 0.5F * u * u * ((kOvershootInOut + 1) * u - kOvershootInOut);
  const float v = u - 2;
  return 0.5F * v * v * ((kOvershootInOut + 1) * v + kOvershootInOut) + 1;
}

float TweenEasing::EaseSineIn(float t) {
  return 1 - std::cos(t * kHalfPi);
}

float TweenEasing::EaseSineOut(float t) {
  return std::sin(t * kHalfPi);
}

float TweenEasing::EaseSineInOut(float t) {
  return -0.5F * (std::cos(kPi * t) - 1);
}

float TweenEasing::EaseExponentialIn(float t, float rate) {
  // The power never reaches 0, so the start is set explicitly. With rate 10, a `t` of 0.5 gives
  // 2^-5, about 0.031.
  return t <= 0 ? 0 : PowerOfTwo((t - 1) * rate);
}

float TweenEasing::EaseExponentialOut(float t, float rate) {
  return t >= 1 ? 1 : 1 - PowerOfTwo(-t * rate);
}

float TweenEasing::EaseExponentialInOut(float t, float rate) {
  if (t == 0 || t == 1) return t;
  const float exponent = (2 * t - 1) * rate;
  return 2 * t < 1 ? 0.5F * PowerOfTwo(exponent) : 0.5F * (2 - PowerOfTwo(-exponent));
}

float TweenEasing::EaseAnimationCurve(float t, const std::optional<Platform::Curve>& curve) {
  // Without a curve the progress is linear.
  return curve ? curve->Evaluate(t) : t;
}

float TweenEasing::BounceTime(float t) {
  // Each arc is a parabola with its lowest point at `lowest`. The factor is 2.75 squared, so the
  // first arc climbs from 0 to 1 at 1 / 2.75, and the later ones start and end at 1. The second
  // spans 1 / 2.75 on the time axis and dips to 0.75, since 7.5625 * (0.5 / 2.75)^2 = 0.25.
  // Changing one number alone would tear the arcs apart.
  const auto arc = [t](float lowest, float height) {
    const float u = t - lowest;
    return 7.5625F * u * u + height;
  };
  if (t < 1 / 2.75) return arc(0, 0);
  if (t < 2 / 2.75) return arc(0.54545456F, 0.75F);
  if (t < 2.5 / 2.75) return arc(0.8181818F, 0.9375F);
  return arc(0.95454544F, 0.984375F);
}

}  // namespace Ostrel::Vantic
