// Tests levels that are generated around authored rings.
#include <gtest/gtest.h>

#include "game/levels/making/LevelDataGenerator.h"
#include "game/levels/making/LevelDataGeneratorSettings.h"

namespace game {
namespace {

class KeptRingsTest : public testing::Test {
 protected:
  const LevelDataGeneratorSettings settings_;
  const BallModel ball_ = settings_.CreateBallModel();
  const LevelDataGenerator maker_{settings_, ball_, DifficultyEstimator({}, &settings_)};
};

TEST_F(KeptRingsTest, StayUnchangedInABeatableLevel) {
  RingData mine;
  mine.sourceId = "mine";
  mine.segments = {{.start = 0, .arc = 90, .type = SegmentType::Fail, .style = ""},
                   {.start = 90, .arc = 225, .style = ""}};
  for (int seed = 1; seed <= 10; ++seed) {
    const LevelData level =
        maker_.Generate({.difficulty = 0.5f, .seed = seed}, [&](int ring) { return ring % 5 == 1 ? &mine : nullptr; });
    ASSERT_EQ(level.rings.size(), 25u);
    for (std::size_t i = 0; i < level.rings.size(); ++i) EXPECT_EQ(level.rings[i].sourceId == "mine", i % 5 == 1) << i;
    EXPECT_TRUE(LevelDataValidator::Check(level, ball_).beatable) << seed;
  }
}

TEST_F(KeptRingsTest, FeverStretchesAvoidKeptRings) {
  const auto feverRings = [&](const std::function<bool(int)>& isKept) {
    std::string text;
    for (const RingTarget& target : maker_.PlanLevel({}, isKept)) text += target.fever ? 'f' : '.';
    return text;
  };
  EXPECT_EQ(feverRings([](int ring) { return ring < 9 || ring > 13; }), "..........fff............");
  EXPECT_EQ(feverRings([](int ring) { return ring % 4 == 0; }), std::string(25, '.'));
}

}  // namespace
}  // namespace game
