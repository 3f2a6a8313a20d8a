#pragma once

#include <cstdint>
#include <optional>

#include "platform/animation/curve.h"

namespace Ostrel::Vantic {

enum class EasingType : int32_t {
  Linear,
  EaseIn,
  EaseOut,
  EaseInOut,
  ElasticIn,
  ElasticOut,
  ElasticInOut,
  BounceIn,
  BounceOut,
  BounceInOut,
  BackIn,
  BackOut,
  BackInOut,
  SineIn,
  SineOut,
  SineInOut,
  ExponentialIn,
  ExponentialOut,
  ExponentialInOut,
  AnimationCurve,
};

// Computes the progress of an animation from its elapsed time. Both begin at 0 and end at 1.
class TweenEasing {
 public:
  // `timeRate` sets the exponent of the Ease and Exponential types, and the period of the Elastic
  // types. The other types ignore it.
  static TweenEasing CreateSimple(EasingType method, float timeRate);
  static TweenEasing CreateFromCurve(std::optional<Platform::Curve> curve);

  float EasedValue(float timeNormalized) const;

  static float EaseLinear(float t) { return t; }
  static float EaseIn(float t, float rate);
  static float EaseOut(float t, float rate);
  static float EaseInOut(float t, float rate);
  static float EaseElasticIn(float t, float period);
  static float EaseElasticOut(float t, float period);
  static float EaseElasticInOut(float t, float period);
  static float EaseBounceIn(float t);
  static float EaseBounceOut(float t);
  static float EaseBounceInOut(float t);
  static float EaseBackIn(float t);
  static float EaseBackOut(float t);
  static float EaseBackInOut(float t);
  static float EaseSineIn(float t);
  static float EaseSineOut(float t);
  static float EaseSineInOut(float t);
  static float EaseExponentialIn(float t, float rate);
  static float EaseExponentialOut(float t, float rate);
  static float EaseExponentialInOut(float t, float rate);
  static float EaseAnimationCurve(float t, const std::optional<Platform::Curve>& curve);

  // The path of a ball that falls to the floor and bounces three times.
  static float BounceTime(float t);

 private:
  TweenEasing(EasingType method, float timeRate, std::optional<Platform::Curve> curve);

  EasingType _method;
  float _timeRate;
  std::optional<Platform::Curve> _curve;
};

}  // namespace Ostrel::Vantic
