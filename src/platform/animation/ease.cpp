/*
 * Maps a progress to an eased progress. Only the "in" curve of each family is written out; Eased
 * mirrors it for "out" and joins two halves for "in-out". This depends on the order of the enum:
 * Linear first, then groups of three.
 */
#include "platform/animation/ease.h"

#include <cmath>
#include <numbers>

namespace Platform {
namespace {

constexpr float kPi = std::numbers::pi_v<float>;

float BounceIn(float t) {
  constexpr float strength = 7.5625F;
  // The bounces are parabolas in the remaining progress. Their offsets make neighbouring arcs meet
  // at the same height.
  float rest = 1 - t;
  if (rest < 1 / 2.75F) return 1 - strength * rest * rest;
  if (rest < 2 / 2.75F) {
    rest -= 1.5F / 2.75F;
    return 1 - (strength * rest * rest + 0.75F);
  }
  if (rest < 2.5F / 2.75F) {
    rest -= 2.25F / 2.75F;
    return 1 - (strength * rest * rest + 0.9375F);
  }
  rest -= 2.625F / 2.75F;
  return 1 - (strength * rest * rest + 0.984375F);
}

float ElasticIn(float t) {
  constexpr float period = 0.3F;
  return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * kPi / period);
}

// Computes the "in" variant of a family, from which the other variants are derived.
float In(Ease family, float t) {
  switch (family) {
    case Ease::InSine:
      return 1 - std::cos(t * kPi / 2);
    case Ease::InQuad:
      return t * t;
    case Ease::InCubic:
      return t * t * t;
    case Ease::InQuart:
      return t * t * t * t;
    case Ease::InQuint:
      return t * t * t * t * t;
    case Ease::InExpo:
      return std::exp2(10 * (t - 1));
    case Ease::InCirc:
      return 1 - std::sqrt(1 - t * t);
    case Ease::InBack:
      return t * t * (2.70158F * t - 1.70158F);
    case Ease::InElastic:
      return ElasticIn(t);
    case Ease::InBounce:
      return BounceIn(t);
    default:
      return t;
  }
}

}  // namespace

float Eased(Ease ease, float progress) {
  // Also catches NaN. The exact ends matter because some families miss them: InExpo would start at
  // about 0.001.
  if (!(progress > 0)) return 0;
  if (progress >= 1) return 1;
  if (ease == Ease::Linear) return progress;
  // OutCubic is 8, so the index is 7, the remainder 1 selects "out", and the family is 7, InCubic.
  // At progress 0.5 the result is 1 - 0.125 = 0.875.
  const int index = static_cast<int>(ease) - 1;
  const Ease family = static_cast<Ease>(index - index % 3 + 1);
  switch (index % 3) {
    case 0:
      return In(family, progress);
    case 1:
      return 1 - In(family, 1 - progress);
    default:
      return progress < 0.5F ? In(family, 2 * progress) / 2 : 1 - In(family, 2 - 2 * progress) / 2;
  }
}

}  // namespace Platform
