#include "platform/animation/curve.h"

#include <gtest/gtest.h>

#include <cmath>

#include "platform/animation/ease.h"

namespace Platform {
namespace {

Curve Parse(std::string_view text) {
  Curve curve;
  EXPECT_TRUE(ParseField(text, curve)) << text;
  return curve;
}

TEST(CurveTest, FollowsItsKeys) {
  const Curve straight = Parse("1 10, 2 20, 4 0");
  EXPECT_FLOAT_EQ(straight.Evaluate(0), 10);
  EXPECT_FLOAT_EQ(straight.Evaluate(1.5F), 15);
  EXPECT_FLOAT_EQ(straight.Evaluate(3), 10);
  EXPECT_FLOAT_EQ(straight.Evaluate(9), 0);

  EXPECT_LT(Curve::Smooth().Evaluate(0.1F), 0.05F);
  EXPECT_FLOAT_EQ(Curve::Smooth().Evaluate(0.5F), 0.5F);
  EXPECT_FLOAT_EQ(Parse("0 1 0 inf, 1 5 0 0").Evaluate(0.99F), 1);
  EXPECT_EQ(Curve().Evaluate(1), 0);
  EXPECT_EQ(Curve::Constant(3).Evaluate(NAN), 3);
}

TEST(CurveTest, IsReadFromText) {
  EXPECT_EQ(Parse("0 0, 1 1"), Curve::Linear());
  Curve curve = Curve::Linear();
  for (const char* const text : {"0", "0 0 1", "0 0, 1 x", "1 0, 0 1", "0 nan", "0 0 0 0 0"})
    EXPECT_FALSE(ParseField(text, curve)) << text;
  EXPECT_EQ(curve, Curve::Linear());
}

TEST(EaseTest, AllEasesLeadFromStartToEnd) {
  for (const Base::EnumEntry& entry : Base::kEnumEntries<Ease>) {
    const Ease ease = static_cast<Ease>(entry.number);
    EXPECT_EQ(Eased(ease, 0), 0) << entry.name;
    EXPECT_EQ(Eased(ease, 1), 1) << entry.name;
    EXPECT_NEAR(Eased(ease, 0.001F), 0, 0.06) << entry.name;
    EXPECT_NEAR(Eased(ease, 0.999F), 1, 0.06) << entry.name;
  }
  EXPECT_FLOAT_EQ(Eased(Ease::InCubic, 0.5F), 0.125F);
  EXPECT_FLOAT_EQ(Eased(Ease::OutQuad, 0.5F), 0.75F);
  EXPECT_FLOAT_EQ(Eased(Ease::OutBounce, 0.5F), 0.765625F);
  EXPECT_LT(Eased(Ease::InBack, 0.5F), 0);
}

}  // namespace
}  // namespace Platform
