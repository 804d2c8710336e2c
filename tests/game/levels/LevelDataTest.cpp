#include <gtest/gtest.h>

#include "base/Log.h"
#include "game/common/Game.h"
#include "game/common/config/Config.h"
#include "game/common/config/TowerConfigs.h"
#include "game/levels/LevelData.h"
#include "game/levels/LevelFile.h"
#include "game/levels/PlatformData.h"
#include "game/levels/difficulty/StruggleTracker.h"
#include "game/levels/making/LevelRequest.h"

namespace game {
namespace {

RingData Ring(const std::vector<std::pair<float, float>>& segments) {
  RingData ring;
  for (const auto& [start, arc] : segments) {
    SegmentData segment;
    segment.start = start;
    segment.arc = arc;
    ring.segments.push_back(segment);
  }
  return ring;
}

TEST(RingData, FindsItsGaps) {
  struct {
    std::vector<std::pair<float, float>> segments, gaps;
  } const cases[] = {
      {{}, {}},
      {{{0, 360}}, {}},
      {{{10, 300}}, {{310, 370}}},
      {{{0, 90}, {90.4f, 90}}, {{180.4f, 360}}},
      {{{350, 30}, {0, 10}}, {{20, 350}}},
      {{{725, 85}, {-30, 10}}, {{90, 330}, {340, 365}}},
  };
  for (const auto& [segments, gaps] : cases) {
    const std::vector<Arc> found = Ring(segments).GetGaps();
    ASSERT_EQ(found.size(), gaps.size());
    for (std::size_t i = 0; i < gaps.size(); ++i) {
      EXPECT_NEAR(found[i].from, gaps[i].first, 0.001);
      EXPECT_NEAR(found[i].to, gaps[i].second, 0.001);
    }
  }
}

TEST(RingData, ScalesOnlyTheUsualSpacing) {
  RingData ring;
  for (const auto& [spacing, drop] : {std::pair(15.0f, 12.0f), {10.0f, 10.0f}, {30.0f, 30.0f}, {35.0f, 35.0f}}) {
    ring.spacing = spacing;
    EXPECT_FLOAT_EQ(ring.GetDrop(0.8f), drop);
  }
}

TEST(PlatformData, StepsDownByTheConfiguredFactor) {
  const ConfigOverride factor(PlatformSpawnConfig{.OffsetFactor = 0.8f});
  const PlatformData usual(0, 0, 0, 0);
  EXPECT_FLOAT_EQ(usual.GetOffset(), -12);
  EXPECT_FLOAT_EQ(usual.offset, -15);
  for (const auto& [offset, step] : {std::pair(-20.0f, -16.0f), {-10.0f, -10.0f}, {-30.0f, -30.0f}, {-40.0f, -40.0f}}) {
    EXPECT_FLOAT_EQ(PlatformData(0, 0, 0, offset).GetOffset(), step);
  }
}

TEST(LevelRecords, KeepAllFieldsInJson) {
  EXPECT_EQ(UnlistedFields(SegmentData()), "");
  EXPECT_EQ(UnlistedFields(RingData()), "");
  EXPECT_EQ(UnlistedFields(LevelData()), "");
  EXPECT_EQ(UnlistedFields(LevelRequest()), "");
  EXPECT_EQ(UnlistedFields(StruggleState()), "");

  LevelData level;
  level.rings = {Ring({{15, 60}})};
  level.boosts = {BoostData(2, {1, 2, 3}, Rotation::Yaw(90))};
  LevelData copy;
  ASSERT_TRUE(FromJson(ToJson(level), copy));
  EXPECT_EQ(copy.rings.front().segments.front().arc, 60);
  EXPECT_EQ(copy.boosts.front().BoostID(), 2);
  EXPECT_EQ(copy.boosts.front().Position(), Vec3(1, 2, 3));
  EXPECT_NEAR(copy.boosts.front().Rotation().ToEuler().y, 90, 0.01);
}

// A ring file has one letter for each 15 degrees.
TEST(RingFile, ReadsTheLettersThatItHasDrawn) {
  RingFile drawn;
  drawn.pieces = "####..==xx%%....##XXii##";
  drawn.rotation = 40;
  const RingData ring = drawn.Read();
  EXPECT_EQ(RingFile::Draw(ring).pieces, drawn.pieces);
  EXPECT_EQ(ring.rotation, 40);
  EXPECT_TRUE(ring.indestructible);
  EXPECT_EQ(ring.GetGaps().size(), 2u);
  RingData turned;
  turned.segments.resize(1);
  turned.segments[0].start = -30;
  turned.segments[0].arc = 60;
  EXPECT_EQ(RingFile::Draw(turned).pieces, "##....................##");

  const LogCapture log;
  RingFile odd;  // pieces without a letter are written as segments
  ASSERT_TRUE(FromJson(R"({"segments": [{"start": 7.5, "arc": 20, "type": "Fail", "style": "ice"}]})", odd));
  EXPECT_EQ(odd.Read().segments.size(), 1u);
  EXPECT_EQ(odd.Read().segments.front().style, "ice");
  EXPECT_EQ(ToJson(RingFile::Draw(odd.Read()).Read()), ToJson(odd.Read())) << "no piece may be lost";
  odd.pieces = "............####........";
  EXPECT_EQ(odd.Read().GetGaps().size(), 2u);
  EXPECT_EQ(log.text, "");

  drawn.pieces = "##?";
  EXPECT_EQ(drawn.Read().segments.size(), 1u);
  EXPECT_TRUE(log.Has("unknown letter"));
  EXPECT_TRUE(log.Has("3 letters"));
}

}  // namespace
}  // namespace game
