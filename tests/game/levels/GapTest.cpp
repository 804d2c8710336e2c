// The openings of rings.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/levels/LevelData.h"
#include "game/levels/RingGaps.h"

namespace game {
namespace {
using Openings = std::vector<std::pair<float, float>>;

RingData Ring(const std::vector<std::pair<float, float>>& segments, float rotation = 0) {
  RingData ring;
  ring.rotation = rotation;
  for (const auto& [start, arc] : segments) ring.segments.push_back({.start = start, .arc = arc, .style = ""});
  return ring;
}

struct GapCase {
  const char* what;
  Openings segments, gaps;
};
class GapTest : public testing::TestWithParam<GapCase> {};

TEST_P(GapTest, LieBetweenTheSegments) {
  Openings gaps;
  for (const Arc& gap : Ring(GetParam().segments).GetGaps()) gaps.emplace_back(gap.from, gap.to);
  EXPECT_EQ(gaps, GetParam().gaps) << GetParam().what;
}
INSTANTIATE_TEST_SUITE_P(Rings, GapTest,
                         testing::Values(GapCase{"nothing there", {}, {}}, GapCase{"closed", {{0, 360}}, {}},
                                         GapCase{"past 360", {{10, 300}}, {{310, 370}}},
                                         GapCase{"a crack is no gap", {{0, 90}, {90.4f, 90}}, {{180.4f, 360}}},
                                         GapCase{"overlapping at 0", {{350, 30}, {0, 10}}, {{20, 350}}},
                                         GapCase{"other turns", {{-30, 30}, {725, 85}}, {{90, 330}, {360, 365}}}));

TEST(RingGapsTest, TellHowRingsLieToEachOther) {
  const RingData upper = Ring({{0, 300}});         // opens at 330
  const RingData lower = Ring({{0, 300}}, 40);     // at 10
  const RingData almost = Ring({{0, 300}}, 0.9f);  // nearly below
  EXPECT_EQ(MainGapCenter(upper), 330);
  EXPECT_FALSE(Aligned(upper, lower));
  EXPECT_TRUE(Aligned(upper, almost));
  EXPECT_EQ(FeverStep(upper, lower), 1);
  EXPECT_EQ(FeverStep(lower, upper), -1);
  EXPECT_EQ(FeverStep(upper, upper), 0);
  const CentreTurnResult turn = CentreTurn(lower.GetGaps(), lower.rotation, WorldGaps(upper));
  EXPECT_EQ(turn.distance, 40);
  EXPECT_EQ(turn.direction, 1);
}

}  // namespace
}  // namespace game
