// What the levels of the game are made of.
#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "engine/Loop.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/Scene.h"
#include "game/levels/LevelDataSettings.h"
#include "game/levels/LevelGenerator.h"
#include "game/levels/LevelLibrary.h"
#include "game/levels/LevelManager.h"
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
    while (!LevelManager::instance || !LevelManager::instance->CurrentLevelSO()) Loop::RunFrame(1.0 / 60);
  }
  ~LevelsTest() override { Loop::Quit(); }
};

// A piece that no one made beforehand would hold up the frame in which its level begins.
TEST_F(LevelsTest, UseOnlyPiecesThatAreMadeBeforehand) {
  for (const LevelDataAsset* asset : scenes::LevelSettings().levels) {
    for (const RingData& ring : asset->level.rings) {
      for (const SegmentData& piece : ring.segments) {
        EXPECT_TRUE(scenes::LevelSettings().HasMesh(piece.type, piece.style, piece.arc))
            << asset->source->name << ": " << NameOf(piece.type) << ' ' << piece.style << ' ' << piece.arc;
      }
    }
  }
}

TEST_F(LevelsTest, OfTheOlderKindServeTheBuiltInConfiguration) {
  EXPECT_EQ(LevelManager::instance->CurrentGroup()->name, "classic");
  for (const char* group : {"classic", "bosses", "bonuses"}) {
    for (const LevelScriptableObject* level : LevelLibrary::Group(group).levels) {
      EXPECT_GE(level->GetPlatforms().size(), 8u) << level->name;
      for (const PlatformData& platform : level->GetPlatforms()) {
        EXPECT_TRUE(LevelGenerator::Instance()->TryGetPlatformPrefab(platform)) << level->name;
      }
    }
  }
}

}  // namespace
}  // namespace game
