// The levels of the game, built in the tower.
#include <gtest/gtest.h>

#include <algorithm>

#include "base/MainThread.h"
#include "engine/Loop.h"
#include "engine/physics/Collider.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "game/common/config/Config.h"
#include "game/common/config/LevelConfigs.h"
#include "game/levels/LevelDataSettings.h"
#include "game/levels/LevelLibrary.h"
#include "game/levels/difficulty/LevelReport.h"
#include "game/levels/rings/Tags.h"
#include "game/parts/meshes/PlatformMesh.h"
#include "game/run/obstacles/PlatformCracked.h"
#include "game/run/obstacles/PlatformGlassReaction.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/LevelGenerator.h"
#include "scenes/levels/Levels.h"
#include "tests/scenes/levels/AddAllOnce.h"

namespace game {
namespace {

class AsBuiltTest : public testing::TestWithParam<const char*> {
 protected:
  static void SetUpTestSuite() { AddAllOnce(); }
  AsBuiltTest() {
    MainThread::Adopt();
    scenes::AddLevelManagers(Scenes::Active());
    Scenes::Active().AddObject("Tower").Add<Base>();
    tower_ = Base::Instance();
    tower_->SetEnabled(false);  // otherwise it chooses a level by itself
  }
  ~AsBuiltTest() override { Loop::Quit(); }

  // Converts a built ring back to data, from its colliders.
  static RingData Measure(GameObject& ring, float spacing) {
    RingData measured;
    measured.spacing = spacing;
    if (ring.FindBelow<PlatformCracked>() || ring.FindBelow<PlatformGlassReaction>()) {
      measured.prefab = ring.MadeFrom();  // opens when hit
      return measured;
    }
    for (const Ref<PlatformMesh>& piece : ring.FindAllBelow<PlatformMesh>()) {
      const bool isDeadly = piece->FindBelow<Collider>()->Object().Tag() == tags::Fail;
      measured.segments.push_back({.start = piece->Place().Rotation().ToEuler().y,
                                   .arc = piece->angle,
                                   .type = isDeadly ? SegmentType::Fail : SegmentType::Safe,
                                   .style = ""});
    }
    return measured;
  }
  LevelData MeasureTower() const {
    LevelData level;
    for (std::size_t i = 0; i + 1 < tower_->platforms.size(); ++i) {
      GameObject& ring = *tower_->platforms[i];
      level.rings.push_back(Measure(ring, ring.Place().Position().y - tower_->platforms[i + 1]->Place().Position().y));
    }
    return level;
  }

  const ConfigOverride<VTL_DataDrivenLevelsConfig> fromData_{{.isEnabled = true}};
  Ref<Base> tower_;
};

TEST_P(AsBuiltTest, EveryBuiltLevelIsBeatableAndAsHardAsItsData) {
  const LevelDataSettings& settings = scenes::LevelSettings();
  const LevelGroupScriptableObject& group = LevelLibrary::Group(GetParam());
  EXPECT_GE(group.GetLevelsCount(), 10);
  constexpr std::size_t most = 100;  // of a longer group, builds each second level, each third, and so on
  for (std::size_t i = 0; i < group.levels.size(); i += std::max<std::size_t>(group.levels.size() / most, 1)) {
    const LevelScriptableObject* const level = group.levels[i];
    LevelGenerator::Instance()->CreateLevelFromScriptableObject(*level);
    const LevelReport built = LevelReport::Of(MeasureTower(), settings);
    const LevelReport written = LevelReport::Of(*settings.TryGetLevel(*level), settings);
    EXPECT_TRUE(built.check.beatable) << level->name << ", ring " << built.check.firstFailingRing;
    EXPECT_EQ(built.check.rings.size(), written.check.rings.size()) << level->name;
    if (written.score.opaqueRings == 0) {  // the data does not contain the shape of ready-made rings
      EXPECT_NEAR(built.score.predictedFailRate, written.score.predictedFailRate, 0.01f) << level->name;
    }
    tower_->ClearGeneratedObjects();
    Loop::RunFrame(0.01);
  }
}
INSTANTIATE_TEST_SUITE_P(Groups, AsBuiltTest, testing::Values("journey", "towers", "bosses", "bonuses"));

}  // namespace
}  // namespace game
