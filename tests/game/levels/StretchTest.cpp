#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <numbers>

#include "base/Log.h"
#include "engine/platform/Files.h"
#include "game/levels/LevelData.h"
#include "game/levels/Stretch.h"
#include "game/levels/making/RingGaps.h"

namespace game {
namespace {

// The folder has one stretch: two rings and an arrow between them.
class StretchTest : public testing::Test {
 protected:
  StretchTest() {
    const std::string folder = testing::TempDir() + "stretches/";
    std::filesystem::create_directories(folder + "levels/stretches");
    Files::Write(folder + "levels/stretches/007-3.json",
                 R"({"boosts": [{"x": 5, "y": -10, "z": -7, "turnY": 144}],
                     "rings": [{"pieces": "....####xx##############", "rotation": 70, "spacing": 20},
                               {"pieces": "###################.....", "rotation": 15}]})");
    Files::SetAssetFolder(folder);
  }
  ~StretchTest() override { Files::SetAssetFolder("assets"); }

  static LevelData Join(const std::string& line) {
    LevelData level;
    for (const Stretch& stretch : Stretch::Read(line)) stretch.AddTo(level);
    return level;
  }
  // Angles like those of rings.
  static float AngleOf(Vec3 way) { return std::atan2(-way.z, way.x) * 180 / std::numbers::pi_v<float>; }
};

TEST_F(StretchTest, ContinuesTheLevelTurnedAndMirrored) {
  const LevelData level = Join("007-3@100 007-3~100");
  ASSERT_EQ(level.rings.size(), 4u);
  ASSERT_EQ(level.boosts.size(), 2u);
  const auto expectMirrored = [](float mirrored, float angle) {
    EXPECT_NEAR(AngleBetween(mirrored - 100 + (angle - 100)), 0, 0.01f);
  };
  for (const std::size_t i : {0u, 1u}) {
    expectMirrored(MainGapCenter(level.rings[i + 2]), MainGapCenter(level.rings[i]));
    EXPECT_EQ(level.rings[i].spacing, level.rings[i + 2].spacing);
  }
  const auto redAfterGap = [](const RingData& ring) {
    const auto red = std::ranges::find(ring.segments, SegmentType::Fail, &SegmentData::type);
    return AngleBetween(red->start + red->arc / 2 + ring.rotation - MainGapCenter(ring));
  };
  EXPECT_NEAR(redAfterGap(level.rings[0]), 105, 0.01f);
  EXPECT_NEAR(redAfterGap(level.rings[2]), -105, 0.01f);
  const BoostData &arrow = level.boosts[0], &mirrored = level.boosts[1];
  EXPECT_EQ(mirrored.RingAbove(level.rings), 2u);
  expectMirrored(AngleOf(mirrored.Position()), AngleOf(arrow.Position()));
  expectMirrored(AngleOf(mirrored.Rotation() * Vec3{0, 0, 1}), AngleOf(arrow.Rotation() * Vec3{0, 0, 1}));
}

TEST_F(StretchTest, LeavesOutWhatIsNoStretch) {
  const LogCapture log;
  EXPECT_EQ(Join("007-3@0 007-3 007-3@x 008-0@0 007-3~0").rings.size(), 4u);
  EXPECT_THAT(log.text, testing::HasSubstr("\"007-3@x\" is no stretch"));
  EXPECT_THAT(log.text, testing::HasSubstr("008-0.json"));
}

}  // namespace
}  // namespace game
