#include "framework/core/engine/tween_easing.h"

#include <gtest/gtest.h>

namespace Ostrel::Vantic {
namespace {

TEST(TweenEasingTest, EveryKindStartsAtZeroAndEndsAtOne) {
  for (int method = 0; method <= static_cast<int>(EasingType::AnimationCurve); ++method) {
    const auto type = static_cast<EasingType>(method);
    const auto easing = TweenEasing::CreateSimple(type, 10);
    const bool isBack = type >= EasingType::BackIn && type <= EasingType::BackInOut;
    const float tolerance = isBack ? 1e-6F : 0;
    EXPECT_NEAR(easing.EasedValue(0), 0, tolerance) << method;
    EXPECT_NEAR(easing.EasedValue(1), 1, tolerance) << method;
  }
}

TEST(TweenEasingTest, FollowsTheCurveOfItsKind) {
  struct Case {
    EasingType Method;
    float Rate;
    float Time;
    float Value;
  };
  using enum EasingType;
  const Case cases[] = {
      {Linear, 3, 0.3F, 0.3F},
      {EaseIn, 2, 0.5F, 0.25F},
      {EaseOut, 0.8F, 0.5F, 0.420448F},
      {EaseOut, 0, 0.5F, 1},
      {EaseInOut, 2, 0.25F, 0.125F},
      {EaseInOut, 2, 0.75F, 0.875F},
      {ElasticIn, 0.3F, 0.5F, -0.015625F},
      {ElasticOut, 0.3F, 0.5F, 1.015625F},
      {ElasticInOut, 0, 0.25F, 0.0119694F},
      {ElasticInOut, 0, 0.75F, 0.9880306F},
      {BounceIn, 0, 0.5F, 0.234375F},
      {BounceOut, 0, 0.2F, 0.3025F},
      {BounceOut, 0, 0.5F, 0.765625F},
      {BounceOut, 0, 0.8F, 0.94F},
      {BounceOut, 0, 0.95F, 0.984532F},
      {BounceInOut, 0, 0.25F, 0.1171875F},
      {BounceInOut, 0, 0.75F, 0.8828125F},
      {BackIn, 0, 0.5F, -0.0876975F},
      {BackOut, 0, 0.5F, 1.0876975F},
      {BackInOut, 0, 0.25F, -0.0996818F},
      {BackInOut, 0, 0.75F, 1.0996818F},
      {SineIn, 0, 0.5F, 0.2928932F},
      {SineOut, 0, 0.5F, 0.7071068F},
      {SineInOut, 0, 0.25F, 0.1464466F},
      {ExponentialIn, 10, 0.5F, 0.03125F},
      {ExponentialOut, 10, 0.5F, 0.96875F},
      {ExponentialInOut, 10, 0.25F, 0.015625F},
      {ExponentialInOut, 10, 0.75F, 0.984375F},
      {static_cast<EasingType>(20), 1, 0.5F, 1},
  };
  for (const Case& each : cases) {
    const auto easing = TweenEasing::CreateSimple(each.Method, each.Rate);
    EXPECT_NEAR(easing.EasedValue(each.Time), each.Value, 2e-6F)
        << static_cast<int>(each.Method) << " at " << each.Time;
  }
}

TEST(TweenEasingTest, UsesACurveIfItHasOne) {
  const auto curve = Platform::Curve::Linear(0, 2, 1, 4);
  EXPECT_FLOAT_EQ(TweenEasing::CreateFromCurve(curve).EasedValue(0.5F), 3);
  EXPECT_EQ(TweenEasing::CreateFromCurve(std::nullopt).EasedValue(0.3F), 0.3F);
}

}  // namespace
}  // namespace Ostrel::Vantic
