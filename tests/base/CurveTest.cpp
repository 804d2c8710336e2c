#include <gtest/gtest.h>

#include "base/Curve.h"
#include "base/Gradient.h"

using namespace base;

TEST(Curve, InterpolatesBetweenKeysWithTheirSlopes) {
  const Curve curve({{2, 10, 0, 5}, {0, 0, 7, 1}});  // keys in any order
  const struct {
    float time, value;
  } known[] = {{-1, 0}, {0, 0}, {0.001f, 0.001f}, {1, 5.25f}, {2, 10}, {9, 10}};
  for (const auto& row : known) EXPECT_NEAR(curve.At(row.time), row.value, 1e-4f) << row.time;
  EXPECT_EQ(Curve().At(3), 0);
  EXPECT_EQ(curve.Length(), 2);
}

TEST(Curve, LinearAndEaseInOutHaveTheKnownValues) {
  EXPECT_NEAR(Curve::Linear(1, 10, 3, 20).At(1.5f), 12.5f, 1e-5f);
  EXPECT_NEAR(Curve::EaseInOut().At(0.25f), 0.15625f, 1e-6f);
  EXPECT_NEAR(Curve::EaseInOut().At(0.5f), 0.5f, 1e-6f);
}

TEST(Curve, IsRestoredFromJsonEvenWithUnorderedKeys) {
  Curve copy;
  const Curve curve({{0, 1, 0, 0.5f}, {2, 3, -1, 0}});
  ASSERT_TRUE(FromJson(ToJson(curve), copy));
  for (const float time : {0.0f, 0.7f, 1.5f, 2.0f}) EXPECT_EQ(copy.At(time), curve.At(time));
  ASSERT_TRUE(FromJson(R"({"keys":[{"time":1,"value":4},{"time":1,"value":5},{"time":0}]})", copy));
  EXPECT_TRUE(std::isfinite(copy.At(0.5f))) << "keys in the wrong order must not break the curve";
}

TEST(Gradient, BlendsColorAndAlphaSeparately) {
  const Gradient gradient({{1, Color::Black}, {0, Color::White}}, {{0.5f, 1}, {1, 0}});
  EXPECT_EQ(gradient.At(-1), Color::White);
  EXPECT_EQ(gradient.At(0.25f), (Color{0.75f, 0.75f, 0.75f, 1}));
  EXPECT_EQ(gradient.At(0.75f), (Color{0.25f, 0.25f, 0.25f, 0.5f}));
  EXPECT_EQ(gradient.At(2), (Color{0, 0, 0, 0}));
  EXPECT_EQ(Gradient().At(0.5f), Color::White);
}
