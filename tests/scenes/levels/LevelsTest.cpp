// The content of the game's levels.
#include <gtest/gtest.h>

#include <algorithm>
#include <stdexcept>

#include "base/MainThread.h"
#include "base/Record.h"
#include "engine/Loop.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "game/common/config/Config.h"
#include "game/common/config/LevelConfigs.h"
#include "game/levels/LevelDataSettings.h"
#include "game/levels/LevelLibrary.h"
#include "game/levels/difficulty/LevelAssist.h"
#include "game/levels/difficulty/StruggleTracker.h"
#include "game/levels/making/RingGaps.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/LevelGenerator.h"
#include "game/run/tower/LevelManager.h"
#include "scenes/levels/Levels.h"
#include "tests/scenes/levels/AddAllOnce.h"

namespace game {
namespace {

class LevelsTest : public testing::Test {
 protected:
  static void SetUpTestSuite() { AddAllOnce(); }
  LevelsTest() {
    MainThread::Adopt();
    Files::SetPlayerFolder(testing::TempDir() + "authored levels");
    Preferences::DeleteAll();
    Scenes::Load("MainScene");
    while (!LevelManager::Instance() || !LevelManager::Instance()->CurrentLevelSO()) Loop::RunFrame(1.0 / 60);
  }
  ~LevelsTest() override { Loop::Quit(); }
};

// Making a new mesh would delay the first frame of the level.
TEST_F(LevelsTest, UseOnlyPiecesWithPreparedMeshes) {
  for (const LevelDataAsset* asset : scenes::LevelSettings().levels) {
    for (const RingData& ring : asset->level.rings) {
      for (const SegmentData& piece : ring.segments) {
        EXPECT_TRUE(scenes::LevelSettings().HasMesh(piece.type, piece.style, piece.arc))
            << asset->source->name << ": " << NameOf(piece.type) << ' ' << piece.style << ' ' << piece.arc;
      }
    }
  }
}

TEST_F(LevelsTest, OlderLevelsWorkWithTheBuiltInConfiguration) {
  EXPECT_EQ(LevelManager::Instance()->CurrentGroup()->name, "classic");
  for (const char* group : {"classic", "bosses"}) {
    for (const LevelScriptableObject* level : LevelLibrary::Group(group).levels) {
      EXPECT_GE(level->GetPlatforms().size(), 8u) << level->name;
      for (const PlatformData& platform : level->GetPlatforms()) {
        EXPECT_TRUE(LevelGenerator::Instance()->TryGetPlatformPrefab(platform)) << level->name;
      }
    }
  }
}

// These levels place coins among rings from data, so they need such rings even if other levels have older ones.
TEST_F(LevelsTest, LevelsWithCoinsAreCompleteInTheBuiltInConfiguration) {
  ASSERT_FALSE(Config<VTL_DataDrivenLevelsConfig>().isEnabled);
  Base& tower = *Base::Instance();
  for (int index = 0; index < LevelLibrary::Group("bonuses").GetLevelsCount(); ++index) {
    tower.ClearGeneratedObjects();
    LevelManager::Instance()->CreateAsmrLevelFromScriptableObject(index, false);
    SCOPED_TRACE(LevelManager::Instance()->CurrentLevelSO()->name);
    for (const Ref<GameObject>& coin : tower.boosters) EXPECT_GT(coin->Place().Position().y, tower.finishCoordY);
    for (std::size_t i = 0; i + 1 < tower.platforms.size(); ++i) {
      const auto looks = tower.platforms[i]->FindAllBelow<Renderer>();
      EXPECT_TRUE(std::ranges::any_of(looks, [](const auto& look) { return look->overrides.Has("_MidColor"); }))
          << "ring " << i << ", " << tower.platforms[i]->MadeFrom().Name();
    }
  }
}

template <class Record>
Record AsTuned(const std::string& name) {
  Record record;
  const auto tuning = base::JsonMembers(Files::ReadAsset("tuning/live.json"));
  const auto item = std::find_if(tuning.begin(), tuning.end(), [&](const auto& one) { return one.first == name; });
  if (item == tuning.end()) throw std::runtime_error("not in tuning/live.json: " + name);
  base::FromJson(item->second, record);
  return record;
}

TEST_F(LevelsTest, NewOnesFollowAfterTheLastOne) {
  const ConfigOverride journey(AsTuned<KWZRemoteConfig>("KWZRemoteConfig"));
  const ConfigOverride after(AsTuned<ZNT_LevelsTest>("ZNT_LevelsTest"));
  LevelManager& levels = *LevelManager::Instance();
  const int hundred = LevelLibrary::Group("journey").GetLevelsCount();
  EXPECT_EQ(levels.TryResolveNormalLevelForReuse(hundred - 1)->name, "journey 100");
  EXPECT_EQ(levels.TryResolveNormalLevelForReuse(hundred)->name, "towers 101");
}

TEST_F(LevelsTest, LosePaddlesForStrugglingPlayers) {
  const LevelData& level = *scenes::LevelSettings().TryGetLevel(*LevelLibrary::Group("journey").GetLevelByIndex(68));
  const auto tuning = AsTuned<VTL_DynamicDifficultyConfig>("VTL_DynamicDifficultyConfig");
  const LevelAssist::Result easier = LevelAssist::Apply(level, {.assist = 3}, tuning, scenes::LevelSettings());
  EXPECT_GT(easier.obstacles, 0);
  EXPECT_LT(easier.reachedFail, easier.baseFail);
}

static void ExpectNoNewDangerBelowGaps(const LevelData& easier, const LevelData& level) {
  for (std::size_t i = 1; i < level.rings.size(); ++i) {
    const RingData &above = level.rings[i - 1], &ring = level.rings[i];
    EXPECT_LT(RedBelow(easier.rings[i - 1], easier.rings[i]), RedBelow(above, ring) + 1) << "ring " << i;
  }
}

TEST_F(LevelsTest, GetEasierWithEachStepOfHelp) {
  const auto tuning = AsTuned<VTL_DynamicDifficultyConfig>("VTL_DynamicDifficultyConfig");
  for (const char* group : {"journey", "bosses"}) {
    for (const LevelScriptableObject* object : LevelLibrary::Group(group).levels) {
      const LevelData& level = *scenes::LevelSettings().TryGetLevel(*object);
      for (const int death : {-1, static_cast<int>(level.rings.size()) / 2}) {
        float failRate = 1;
        for (const int assist : {1, 2, 3}) {
          SCOPED_TRACE(testing::Message() << object->name << " eased by " << assist << ", lost at ring " << death);
          const AssistDecision decision = {.assist = assist, .deathRing = death};
          const LevelAssist::Result easier = LevelAssist::Apply(level, decision, tuning, scenes::LevelSettings());
          EXPECT_LE(easier.reachedFail, std::min(failRate, easier.baseFail));
          failRate = easier.reachedFail;
          ExpectNoNewDangerBelowGaps(easier.level, level);
        }
      }
    }
  }
}

TEST_F(LevelsTest, KeepSomeDangerForStrugglingPlayers) {
  const auto tuning = AsTuned<VTL_DynamicDifficultyConfig>("VTL_DynamicDifficultyConfig");
  const auto dangers = [](const LevelData& level) {
    return std::ranges::count_if(level.rings, [](const RingData& ring) {
      return LevelAssist::IsDanger(ring, scenes::RingMaking()) ||
             std::ranges::count(ring.segments, SegmentType::Fail, &SegmentData::type) > 0;
    });
  };
  for (const LevelScriptableObject* object : LevelLibrary::Group("journey").levels) {
    const LevelData& level = *scenes::LevelSettings().TryGetLevel(*object);
    if (dangers(level) == 0) continue;
    const LevelAssist::Result easier = LevelAssist::Apply(level, {.assist = 3}, tuning, scenes::LevelSettings());
    EXPECT_GT(dangers(easier.level), 0) << object->name;
  }
}

}  // namespace
}  // namespace game
