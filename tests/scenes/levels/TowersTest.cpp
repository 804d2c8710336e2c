// The levels after the end of the path, which are put together from stretches.
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>

#include "base/Log.h"
#include "game/levels/LevelDataSettings.h"
#include "game/levels/LevelLibrary.h"
#include "game/levels/Stretch.h"
#include "game/levels/difficulty/LevelReport.h"
#include "game/levels/making/TowerComposer.h"
#include "scenes/levels/Levels.h"
#include "tests/scenes/levels/AddAllOnce.h"

namespace game {
namespace {

struct TowersTest : testing::Test {
  static void SetUpTestSuite() { AddAllOnce(); }
  const LevelDataSettings& settings = scenes::LevelSettings();
  const std::vector<const LevelScriptableObject*>& levels = LevelLibrary::Group("towers").levels;
};

TEST_F(TowersTest, CanAllBeWon) {
  const LogCapture log;
  EXPECT_EQ(levels.size() % 10, 0u) << "each ten levels have the same shape, also when the first level comes again";
  for (std::size_t i = 0; i < levels.size(); ++i) {
    const LevelData& level = *settings.TryGetLevel(*levels[i]);
    const LevelReport report = LevelReport::Of(level, settings);
    EXPECT_TRUE(report.check.beatable) << levels[i]->name;
    EXPECT_GE(level.rings.size(), 12u) << levels[i]->name;
    EXPECT_LT(report.score.predictedFailRate, 0.35f) << levels[i]->name;
    for (const RingData& ring : level.rings) {
      for (const SegmentData& piece : ring.segments) {
        EXPECT_TRUE(settings.HasMesh(piece.type, piece.style, piece.arc)) << levels[i]->name << ": " << ring.sourceId;
      }
    }
  }
  EXPECT_EQ(log.text, "");
}

// A ring is named by the stretch that it comes from, so that turned and mirrored rings have the same name.
TEST_F(TowersTest, AreAllDifferent) {
  constexpr float mostInCommon = 0.6f;
  std::map<std::string, int> numbers;
  std::vector<std::vector<int>> rings;  // of each level, in ascending order
  for (const LevelScriptableObject* object : levels) {
    std::vector<int>& own = rings.emplace_back();
    for (const RingData& ring : settings.TryGetLevel(*object)->rings) {
      own.push_back(numbers.try_emplace(ring.sourceId, static_cast<int>(numbers.size())).first->second);
    }
    std::ranges::sort(own);
  }
  std::vector<int> common;
  for (std::size_t i = 0; i < rings.size(); ++i) {
    for (std::size_t k = 0; k < i; ++k) {
      common.clear();
      std::ranges::set_intersection(rings[i], rings[k], std::back_inserter(common));
      const std::size_t longer = std::max(rings[i].size(), rings[k].size());
      EXPECT_LT(static_cast<float>(common.size()), mostInCommon * static_cast<float>(longer))
          << levels[i]->name << " and " << levels[k]->name;
    }
  }
}

TEST_F(TowersTest, TheListCanBeContinued) {
  std::set<std::string> stretches;
  for (const LevelScriptableObject* level : levels) {
    for (const Stretch& stretch : Stretch::Read(level->stretches)) stretches.insert(stretch.name);
  }
  TowerComposer composer({stretches.begin(), stretches.end()}, settings, {});
  for (int i = 0; i < 20; ++i) composer.Add(i / 10, levels[static_cast<std::size_t>(i)]->stretches);
  EXPECT_EQ(composer.Compose(2, 0), composer.Compose(2, 0))
      << "the same call must give the same list on every computer";
  EXPECT_NE(composer.Compose(2, 0), composer.Compose(2, 1)) << "players may refuse the first level";
}

}  // namespace
}  // namespace game
