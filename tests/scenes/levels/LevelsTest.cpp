// The levels as authors wrote them, built into the tower.
#include <gtest/gtest.h>

#include "base/Log.h"
#include "base/MainThread.h"
#include "engine/Loop.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "game/config/Config.h"
#include "game/config/LevelConfigs.h"
#include "game/levels/LevelDataGeneratorSettings.h"
#include "game/levels/LevelDataSettings.h"
#include "game/levels/LevelDataValidator.h"
#include "game/levels/LevelGenerator.h"
#include "game/levels/LevelLibrary.h"
#include "game/levels/LevelManager.h"
#include "game/tower/Base.h"
#include "game/tower/PlatformMesh.h"
#include "game/tower/Tags.h"
#include "scenes/Authored.h"
#include "scenes/levels/Levels.h"

namespace game {
namespace {

class LevelsTest : public testing::Test {
 protected:
  static void SetUpTestSuite() { scenes::AddAll(); }
  LevelsTest() {
    MainThread::Adopt();
    Files::SetPlayerFolder(testing::TempDir() + "authored levels");
    Preferences::DeleteAll();
    Scenes::Load("MainScene");
    while (!LevelManager::instance || !LevelManager::instance->CurrentLevelSO()) Loop::RunFrame(1.0 / 60);
  }
  ~LevelsTest() override { Loop::Quit(); }

  // What stands in the tower, told by its pieces alone.
  static LevelData LevelAsBuilt() {
    LevelData level;
    const auto& platforms = Base::Instance()->platforms;
    for (std::size_t i = 0; i + 1 < platforms.size(); ++i) {
      RingData& ring = level.rings.emplace_back();
      ring.rotation = platforms[i]->Place().LocalRotation().ToEuler().y;
      ring.spacing = platforms[i]->Place().Position().y - platforms[i + 1]->Place().Position().y;
      for (const Ref<PlatformMesh>& piece : platforms[i]->FindAllBelow<PlatformMesh>()) {
        const bool deadly = piece->FindBelow<Collider>()->Object().Tag() == tags::Fail;
        ring.segments.push_back({.start = piece->Place().LocalRotation().ToEuler().y,
                                 .arc = piece->angle,
                                 .type = deadly ? SegmentType::Fail : SegmentType::Safe,
                                 .style = ""});
      }
    }
    return level;
  }
};

TEST_F(LevelsTest, CanBeWonAsTheyAreBuilt) {
  const ConfigOverride fromData(VTL_DataDrivenLevelsConfig{.isEnabled = true});
  const BallModel ball = scenes::RingMaking().CreateBallModel();
  int count = 0;
  const LogCapture log;
  for (const char* group : {"journey", "bosses", "bonuses"}) {
    for (const LevelScriptableObject* level : LevelLibrary::Group(group).levels) {
      Base::Instance()->ClearLevel();
      LevelGenerator::Instance()->CreateLevelFromScriptableObject(*level);
      const LevelData built = LevelAsBuilt();
      EXPECT_EQ(built.rings.size(), scenes::LevelSettings().TryGetLevel(*level)->rings.size()) << level->name;
      EXPECT_EQ(LevelDataValidator::Check(built, ball).firstFailingRing, -1) << level->name;
      ++count;
    }
  }
  EXPECT_EQ(count, 120);
  EXPECT_EQ(log.text, "");
}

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
