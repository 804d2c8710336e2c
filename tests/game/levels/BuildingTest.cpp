// What stands in the tower when a level has been built.
#include "TowerTest.h"

namespace game {
namespace {
using testing::ElementsAre;

class BuildingTest : public TowerTest {
 protected:
  BuildingTest() {
    for (const int id : {0, 1, 0}) level.AddPlatform({0, id, 40, 0});
  }
  void Build() { generator->CreateLevelFromScriptableObject(level); }
  GamePlatformView& View(std::size_t ring) const { return *tower->platforms[ring]->Get<GamePlatformView>(); }

  // The level as data, in place of its own rings.
  void UseData(std::vector<RingData> rings) {
    SetConfig(VTL_DataDrivenLevelsConfig{.isEnabled = true});
    asset.source = &level;
    asset.level.rings = std::move(rings);
    data.levels = {&asset};
  }
  ~BuildingTest() override { SetConfig(VTL_DataDrivenLevelsConfig()); }

  LevelScriptableObject level;
  LevelDataAsset asset;
};

RingData Ring(float arc, float spacing = 15) {
  RingData ring;
  ring.spacing = spacing;
  ring.segments = {{.start = 0, .arc = arc, .style = ""}};
  return ring;
}

// ---- rings from templates ----

TEST_F(BuildingTest, StacksTheRingsOfALevelAboveItsFinish) {
  Build();
  EXPECT_THAT(Built(), ElementsAre("Ring A", "Ring B", "Ring A", "Finish"));
  EXPECT_THAT(Heights(), ElementsAre(0, -15, -30, -45));
  EXPECT_EQ(tower->finishCoordY, -45);
  EXPECT_EQ(View(1).ringId, "Ring B");
  EXPECT_EQ(View(1).ringIndex, 1);
  EXPECT_NEAR(tower->platforms[0]->Place().LocalRotation().ToEuler().y, 40, 0.001f);
}

TEST_F(BuildingTest, ConfigurationStretchesLevels) {
  const ConfigOverride longer(LevelLength{.Factor = 1.67f});
  const ConfigOverride closer(PlatformSpawnConfig{.OffsetFactor = 0.8f});
  Build();
  EXPECT_THAT(Built(), ElementsAre("Ring A", "Ring B", "Ring A", "Ring A", "Ring B", "Finish"));
  EXPECT_THAT(Heights(), ElementsAre(3, -9, -21, -33, -45, -57));
  EXPECT_EQ(View(4).ringIndex, 4);

  const ConfigOverride fixed(KWZNewLevelsConfig{.platformOffset = 20, .IsNewPlatformOffset = true});
  Build();
  EXPECT_EQ(Heights()[2], 3 - 40);
}

TEST_F(BuildingTest, MissingRingLeavesItsPlaceEmpty) {
  level = {};
  for (const int id : {0, 7, 1}) level.AddPlatform({0, id, 0, 0});
  const LogCapture log;
  Build();
  EXPECT_THAT(Built(), ElementsAre("Ring A", "Ring B", "Finish"));
  EXPECT_THAT(Heights(), ElementsAre(0, -30, -45));
  EXPECT_TRUE(log.Has("Missing platform prefab. Difficulty=0, PlatformID=7; skipping platform creation."));
}

TEST_F(BuildingTest, BoostsComeOnlyWithTheirFeature) {
  level.AddBoost({0, {0, -20, 5}, {}});
  level.AddBoost({-1, {}, {}});
  {
    const LogCapture log;
    const ConfigOverride closer(PlatformSpawnConfig{.OffsetFactor = 0.5f});
    Build();
    EXPECT_EQ(tower->boostCount, 1);
    EXPECT_TRUE(log.Has("Could not find boost prefab, BoostID=-1"));
    EXPECT_EQ(tower->boosters.at(0)->Place().Position(), (Vec3{0, -10, 2.5f}));
  }
  const ConfigOverride none(FeverBoosterArrowConfig{.IsEnabled = false});
  Build();
  EXPECT_EQ(tower->boostCount, 0);
}

// ---- rings from data ----

TEST_F(BuildingTest, LevelDataCountsInPlaceOfTheRings) {
  RingData second = Ring(90, 20);
  second.rotation = 30;
  second.segments.push_back({.start = 120, .arc = 60, .type = SegmentType::Fail, .style = ""});
  second.segments.push_back({.start = 200, .arc = 60, .type = SegmentType::Safe, .style = "glowing"});
  second.indestructible = true;
  second.sourceId = "mine";
  RingData ready;
  ready.prefab = Template::Named("Ring B");
  UseData({Ring(300, 10), second, ready});

  const LogCapture log;
  Build();
  EXPECT_THAT(Built(), ElementsAre("Plain ring", "Plain ring", "Ring B", "Finish"));
  EXPECT_THAT(Heights(), ElementsAre(0, -10, -30, -45));
  EXPECT_TRUE(log.Has("No segment prefab for type=Safe style='glowing'."));

  EXPECT_TRUE(View(0).IsDestructible);
  EXPECT_FALSE(View(1).IsDestructible);
  EXPECT_EQ(View(1).ringId, "mine");
  EXPECT_EQ(View(0).ringId.substr(0, 8), View(2).ringId.substr(0, 8));
  EXPECT_EQ(View(2).ringId.substr(8), "_2");

  const auto pieces = tower->platforms[1]->FindAllBelow<PlatformMesh>();
  ASSERT_EQ(pieces.size(), 2u);
  EXPECT_EQ(pieces[1]->Object().MadeFrom(), Template::Named("Red piece"));
  EXPECT_EQ(pieces[1]->angle, 60);
  EXPECT_NEAR(pieces[1]->Place().LocalRotation().ToEuler().y, 120, 0.001f);

  ASSERT_EQ(View(0).gaps.size(), 1u);
  EXPECT_NEAR(View(0).gaps[0]->Place().LocalRotation().ToEuler().y, 240, 0.001f);
}

TEST_F(BuildingTest, WithoutDataALevelHasItsOwnRings) {
  const LevelScriptableObject other;
  UseData({Ring(300)});
  asset.source = &other;
  Build();
  EXPECT_EQ(Built().size(), 4u);
  asset.source = &level;
  SetConfig(VTL_DataDrivenLevelsConfig{.isEnabled = false});
  Build();
  EXPECT_EQ(Built().size(), 4u);
}

TEST_F(BuildingTest, CoinsLieInLayersInTheGaps) {
  const ConfigOverride coins(CoinsCollecting{.IsEnabled = true, .LayersInPlatform = 3, .FreqPerPlatform = 1.1f});
  UseData({Ring(300)});
  Build();
  std::vector<float> heights;
  for (const Transform* child : tower->Place().Children()) {
    if (child->Object().MadeFrom() == settings.coinPrefab) heights.push_back(child->Position().y);
  }
  EXPECT_THAT(heights, ElementsAre(-2, 5, 12));
}

// ---- the registry ----

TEST_F(BuildingTest, KnowsWhichPiecesHaveMeshes) {
  EXPECT_TRUE(data.HasMesh(SegmentType::Safe, "none such", 1)) << "without a list all have";
  EXPECT_EQ(data.GetSegmentPrefab(SegmentType::Safe, "Slim"), Template());
}

}  // namespace
}  // namespace game
