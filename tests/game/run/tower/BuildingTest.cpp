// Levels in the tower: which level is chosen, and how it is built.
#include <gtest/gtest.h>

#include <deque>
#include <map>

#include "base/Log.h"
#include "base/MainThread.h"
#include "base/Random.h"
#include "engine/Loop.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "game/common/config/Config.h"
#include "game/common/config/LevelConfigs.h"
#include "game/common/config/TowerConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/levels/ASMRPlatform.h"
#include "game/levels/LevelDataAsset.h"
#include "game/levels/LevelDataBuilder.h"
#include "game/levels/LevelDataSettings.h"
#include "game/levels/LevelFile.h"
#include "game/levels/LevelGeneratorSettings.h"
#include "game/levels/LevelGroupScriptableObject.h"
#include "game/levels/difficulty/LevelAssist.h"
#include "game/levels/making/LevelDataGeneratorSettings.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/levels/rings/GamePlatformView.h"
#include "game/levels/rings/PlatformGap.h"
#include "game/parts/meshes/PlatformMesh.h"
#include "game/parts/meshes/PlatformMeshRegistry.h"
#include "game/parts/meshes/PlatformShape.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/DynamicDifficulty.h"
#include "game/run/tower/LevelGenerator.h"
#include "game/run/tower/LevelManager.h"
#include "game/run/tower/ThemeManager.h"
#include "game/run/tower/colorSchemen.h"

namespace game {
namespace {
using Keys = PlayerPrefsKeys;

const PlatformShape smooth;

// Remembers the position at which it was created, like objects that float around their position.
struct Coin : Component {
  Vec3 home;
  void OnCreated() override { home = Place().Position(); }
};

void AddTemplates() {
  static const bool once = [] {
    Templates list;
    list.Add("Ring", [](GameObject& ring) {
      ring.Add<GamePlatformView>();
      ring.Add<ASMRPlatform>().meshes = {ring.Add<Renderer>()};
    });
    list.Add("Other ring", [](GameObject& ring) { ring.Add<GamePlatformView>().IsDestructible = false; });
    list.Add("Piece", [](GameObject& piece) { piece.Add<PlatformMesh>().shape = &smooth; });
    list.Add("Gap", [](GameObject& gap) {
      gap.Add<PlatformGap>();
      gap.AddChild("Coin place", {.position = {0, 3, -9}});
    });
    list.Add("Thing", [](GameObject&) {});
    list.Add("Coin", [](GameObject& coin) { coin.Add<Coin>(); });
    return true;
  }();
  EXPECT_TRUE(once);
}

class BuildingTest : public testing::Test {
 protected:
  BuildingTest() {
    AddTemplates();
    MainThread::Adopt();
    Files::SetPlayerFolder(testing::TempDir() + "levels");
    Preferences::DeleteAll();
    Keys::InvalidatePlayerValues();

    const Template ring = Template::Named("Ring");
    pool_.platforms = {ring, Template::Named("Other ring")};
    data_.ringTemplate = ring;
    data_.gapMarker = Template::Named("Gap");
    data_.segmentPrefabs = {{SegmentType::Safe, "", Template::Named("Piece")}};
    settings_.finish = ring;
    settings_.pools = {&pool_};
    settings_.coinPrefab = Template::Named("Coin");
    settings_.levelData = &data_;

    GameObject& managers = Scenes::Active().AddObject("Managers");
    generator_ = Scenes::Active().AddObject("Generator").Add<LevelGenerator>();
    levels_ = managers.Add<LevelManager>();
    themes_ = managers.Add<ThemeManager>();
    generator_->levelGeneratorSettings = &settings_;
    generator_->boosters = {Template::Named("Thing")};
    tower_ = Scenes::Active().AddObject("Tower").Add<Base>();
    Base::Instance()->SetEnabled(false);  // disabled, since it would otherwise choose a level itself
  }
  ~BuildingTest() override { Loop::Quit(); }

  static float HeightOf(const Ref<GameObject>& ring) { return ring->Place().Position().y; }
  static RingData Ring(const std::string& pieces, float rotation = 0) {
    RingFile file;
    file.pieces = pieces;
    file.rotation = rotation;
    return file.Read();
  }

  // Returns a group with `count` levels. Each level is a ring with its own rotation.
  const LevelGroupScriptableObject& Group(const std::string& name, int count, bool bonus = false) {
    LevelGroupScriptableObject& group = groups_.emplace_back();
    group.name = name;
    for (int i = 0; i < count; ++i) {
      LevelScriptableObject& level = assets_.emplace_back();
      level.name = Format("{} {}", name, i);
      level.isBonus = bonus;
      level.AddPlatform(PlatformData(0, 0, 0, 0));
      group.AddLevel(level);
    }
    return group;
  }
  std::string Played() const { return levels_->CurrentLevelSO() ? levels_->CurrentLevelSO()->name : "none"; }

  std::deque<LevelGroupScriptableObject> groups_;
  std::deque<LevelScriptableObject> assets_;
  PlatformsPoolScriptableObject pool_;
  LevelDataSettings data_;
  LevelGeneratorSettings settings_;
  Ref<LevelGenerator> generator_;
  Ref<LevelManager> levels_;
  Ref<ThemeManager> themes_;
  Ref<Base> tower_;
};

// ---- rings from data ----

TEST_F(BuildingTest, BuildsRingsFromData) {
  LevelData level;
  level.rings = {Ring("####################....", 40), Ring("############............"), RingData(), RingData()};
  level.rings[1].indestructible = true;
  level.rings[2].prefab = Template::Named("Other ring");
  level.rings[2].sourceId = "special";
  level.rings[1].spacing = 30;
  const ConfigOverride longer(LevelLength{.Factor = 1.3f});
  const ConfigOverride closer(PlatformSpawnConfig{.OffsetFactor = 0.8f});

  const auto built = LevelDataBuilder::BuildRings(level, data_, tower_->Place(), LevelDataBuilder::StartY());
  ASSERT_EQ(built.objects.size(), 5u);
  EXPECT_NEAR(built.endY, 3 - 4 * 12 - 30, 0.001);
  EXPECT_NEAR(HeightOf(built.objects[2]), 3 - 12 - 30, 0.001);
  const auto view = [&](std::size_t i) { return built.objects[i]->Get<GamePlatformView>(); };

  const auto pieces = built.objects[0]->FindAllBelow<PlatformMesh>();
  ASSERT_EQ(pieces.size(), 4u);
  EXPECT_EQ(pieces[0]->angle, 75);
  EXPECT_NEAR(pieces[1]->Place().Rotation().ToEuler().y, 40 + 75, 0.01);
  ASSERT_EQ(view(0)->gaps.size(), 1u);
  // The marker's first child is in the middle of the gap: at 330 degrees of the ring, which is turned by 40 degrees.
  const Vec3 coin = view(0)->gaps[0]->Pos(), expected = Rotation::Yaw(10) * Vec3{9, 0, 0};
  EXPECT_NEAR(coin.x, expected.x, 0.01);
  EXPECT_NEAR(coin.z, expected.z, 0.01);

  EXPECT_FALSE(view(1)->IsDestructible);
  EXPECT_EQ(view(2)->ringId, "special");
  EXPECT_EQ(view(4)->ringIndex, 4) << "a repeated ring must have its own index";
  EXPECT_EQ(view(4)->ringId, view(0)->ringId.substr(0, 8) + "_4");
}

TEST_F(BuildingTest, LevelsWithCollectablesAreNotShortened) {
  const ConfigOverride shorter(LevelLength{.Factor = 0.5f});
  EXPECT_EQ(LevelDataBuilder::RingCount(20), 10);
  for (const LevelType treasure : {LevelType::MISSION, LevelType::ASRM}) {
    LevelDataBuilder::BuildFor(treasure);
    EXPECT_EQ(LevelDataBuilder::RingCount(20), 20) << "otherwise some collectables would be below the finish";
  }
}

TEST_F(BuildingTest, BoostsStayBesideTheirRings) {
  const BoostData boost(0, {0, -15, -9}, {});  // beside the second ring
  const ConfigOverride farther(PlatformSpawnConfig{.OffsetFactor = 2});
  EXPECT_EQ(LevelDataBuilder::StartY() - LevelDataBuilder::Drop(RingData()), -45);
  EXPECT_EQ(boost.Position(), Vec3(0, -45, -9));
  const ConfigOverride even(KWZNewLevelsConfig{.platformOffset = 20, .IsNewPlatformOffset = true});
  EXPECT_EQ(LevelDataBuilder::StartY() - LevelDataBuilder::Drop(RingData()), -35);
  EXPECT_EQ(boost.Position(), Vec3(0, -35, -9));
  for (const LevelType treasure : {LevelType::MISSION, LevelType::ASRM}) {
    LevelDataBuilder::BuildFor(treasure);
    EXPECT_EQ(LevelDataBuilder::StartY(), 0);
    EXPECT_EQ(LevelDataBuilder::Drop(RingData()), 15);
    EXPECT_EQ(boost.Position(), Vec3(0, -15, -9));
  }
}

TEST_F(BuildingTest, BoostsStayBesideRingsFromDataAtAnySpacing) {
  std::vector<RingData> rings(3);
  rings[0].spacing = 24;
  rings[1].spacing = 40;
  const auto heights = [&] {
    std::vector<float> all;
    for (const float authored : {5.0f, -12.0f, -24.0f, -44.0f, -64.0f, -89.0f}) {
      all.push_back(BoostData(0, {0, authored, 0}, {}).Position(rings).y);
    }
    return all;
  };
  EXPECT_EQ(heights(), (std::vector<float>{5, -12, -24, -44, -64, -89}));
  {
    const ConfigOverride farther(PlatformSpawnConfig{.OffsetFactor = 2});
    EXPECT_EQ(heights(), (std::vector<float>{-10, -39, -63, -83, -103, -143}))
        << "large distances between rings must not be scaled";
  }
  const ConfigOverride even(KWZNewLevelsConfig{.platformOffset = 20, .IsNewPlatformOffset = true});
  EXPECT_EQ(heights(), (std::vector<float>{5, -10, -20, -30, -40, -70}));

  const LevelScriptableObject source;
  const LevelData level = {.rings = rings, .boosts = {BoostData(0, {0, -44, 0}, {})}};
  const LevelDataAsset asset{.source = &source, .request = {}, .level = level, .lockedRings = {}};
  data_.levels = {&asset};
  generator_->CreateLevelFromScriptableObject(source);
  ASSERT_EQ(tower_->boosters.size(), 1u);
  EXPECT_EQ(HeightOf(tower_->boosters[0]), -30);
}

TEST_F(BuildingTest, PiecesWithoutATemplateAreSkipped) {
  LevelData level;
  level.rings = {Ring("####xx####.........####x")};
  const LogCapture log;
  const auto built = LevelDataBuilder::BuildRings(level, data_, tower_->Place(), 0);
  EXPECT_EQ(built.objects[0]->FindAllBelow<PlatformMesh>().size(), 3u);
  EXPECT_TRUE(log.Has("[LevelDataBuilder] No segment prefab for type=Fail style=''."));

  data_.segmentPrefabs.push_back({SegmentType::Fail, "", Template::Named("Thing")});
  const auto whole = LevelDataBuilder::BuildRings(level, data_, tower_->Place(), 0);
  ASSERT_EQ(whole.objects.size(), 1u) << "a template for pieces may have a shape of its own";
  EXPECT_EQ(whole.objects[0]->FindAllBelow<PlatformMesh>().size(), 3u);
}

TEST_F(BuildingTest, TemplatesThatAreNoRingsAreSkipped) {
  LevelData level;
  level.rings = {Ring("####"), Ring("####"), Ring("####")};
  const float end = LevelDataBuilder::BuildRings(level, data_, tower_->Place(), 0).endY;
  level.rings[1].prefab = Template::Named("Thing");
  const LogCapture log;
  const auto built = LevelDataBuilder::BuildRings(level, data_, tower_->Place(), 0);
  ASSERT_EQ(built.objects.size(), 2u);
  EXPECT_EQ(built.objects[1]->Get<GamePlatformView>()->ringIndex, 2);
  EXPECT_EQ(built.endY, end);
  EXPECT_TRUE(log.Has("'Thing' is not a ring"));
  data_.ringTemplate = {};
  EXPECT_TRUE(LevelDataBuilder::BuildRings(level, data_, tower_->Place(), 0).objects.empty());

  LevelScriptableObject older;
  older.AddPlatform(PlatformData(Template::Named("Thing"), 0, 0));
  generator_->CreateLevelFromScriptableObject(older);
  EXPECT_EQ(tower_->platforms.size(), 1u) << "only the finish may be built";
}

TEST_F(BuildingTest, KnowsWhichPiecesHaveAMesh) {
  EXPECT_TRUE(data_.HasMesh(SegmentType::Fail, "none", 1)) << "without a list of templates, every piece has a mesh";
  PlatformMeshRegistry meshes;
  meshes.PlatformMeshes = {{&smooth, 45}};
  data_.meshRegistry = &meshes;
  EXPECT_TRUE(data_.HasMesh(SegmentType::Safe, "", 45.004f));
  EXPECT_FALSE(data_.HasMesh(SegmentType::Safe, "", 45.02f));
  EXPECT_FALSE(data_.HasMesh(SegmentType::Safe, "Slim", 45));
  EXPECT_FALSE(data_.HasMesh(SegmentType::Fail, "", 45));

  const PlatformMeshRegistry others = {{{&smooth, 60}}};
  LevelDataSettings copy = data_;
  copy.meshRegistry = &others;
  EXPECT_TRUE(copy.HasMesh(SegmentType::Safe, "", 60));
  EXPECT_FALSE(copy.HasMesh(SegmentType::Safe, "", 45));
}

// If there is no safe piece of this length, the piece merges with the pieces beside it.
TEST_F(BuildingTest, EasierRingsUseOnlyPiecesWithAMesh) {
  RingData ring;
  ring.segments = {{.arc = 45, .style = ""},
                   {.start = 45, .arc = 15, .type = SegmentType::Fail, .style = ""},
                   {.start = 60, .arc = 60, .style = ""}};
  const std::map<float, std::vector<float>> easier = {{15, {45, 15, 60}}, {60, {60, 60}}, {75, {45, 75}}, {120, {120}}};
  for (const auto& [known, arcs] : easier) {
    const PlatformMeshRegistry meshes = {{{&smooth, known}}};
    LevelDataSettings settings = data_;
    settings.meshRegistry = &meshes;
    const LevelAssist::Edit edit = LevelAssist::WithoutRed(ring, settings);
    ASSERT_TRUE(edit) << known;
    std::vector<float> made;
    for (const SegmentData& piece : edit->segments) {
      EXPECT_EQ(piece.type, SegmentType::Safe);
      made.push_back(piece.arc);
    }
    EXPECT_EQ(made, arcs) << known;
  }
}

TEST_F(BuildingTest, OfTwoOverlappingDeadlyPiecesTheOneWithAMeshBecomesSafe) {
  const PlatformMeshRegistry meshes = {{{&smooth, 30}}};
  data_.meshRegistry = &meshes;
  RingData ring;
  ring.segments = {{.arc = 15, .type = SegmentType::Fail, .style = ""},
                   {.arc = 30, .type = SegmentType::Fail, .style = ""}};
  const LevelAssist::Edit edit = LevelAssist::WithoutRed(ring, data_);
  ASSERT_TRUE(edit);
  EXPECT_EQ(edit->segments[0].type, SegmentType::Fail);
  EXPECT_EQ(edit->segments[1].type, SegmentType::Safe);
}

TEST_F(BuildingTest, SafePiecesAreSplitOnlyIntoLengthsWithAMesh) {
  const PlatformMeshRegistry meshes = {{{&smooth, 30}, {&smooth, 45}, {&smooth, 60}}};
  data_.meshRegistry = &meshes;
  EXPECT_EQ(LevelAssist::EvenSplit(75, "", data_), (std::vector<float>{30, 45}));
  EXPECT_TRUE(LevelAssist::EvenSplit(40, "", data_).empty());
}

// ---- levels of both kinds ----

TEST_F(BuildingTest, BuildsLevelsOfTheOlderKind) {
  LevelScriptableObject level;
  level.AddPlatform(PlatformData(0, 0, 30, 0));
  level.AddPlatform(PlatformData(0, 7, 0, -20));  // there is no such ring
  level.AddPlatform(PlatformData(Template::Named("Other ring"), 0, 0));
  level.AddBoost(BoostData(0, {0, -5, 0}, {}));
  level.AddBoost(BoostData(4, {}, {}));
  const LogCapture log;
  generator_->CreateLevelFromScriptableObject(level);

  ASSERT_EQ(tower_->platforms.size(), 3u);
  EXPECT_EQ(tower_->platforms[1]->Get<GamePlatformView>()->ringId, "Other ring");
  EXPECT_EQ(tower_->platforms[1]->Get<GamePlatformView>()->ringIndex, 2);
  EXPECT_EQ(HeightOf(tower_->platforms[1]), -35);
  EXPECT_EQ(tower_->finishCoordY, -50);
  EXPECT_EQ(HeightOf(tower_->platforms.back()), -50);
  EXPECT_EQ(&generator_->platforms(), &tower_->platforms) << "the generator and the tower must share one list of rings";
  EXPECT_EQ(tower_->boostCount, 1);
  EXPECT_EQ(tower_->boosters.size(), 1u);
  EXPECT_TRUE(log.Has("Difficulty=0, PlatformID=7"));
  EXPECT_TRUE(log.Has("Could not find boost prefab, BoostID=4"));

  const ConfigOverride noBoosts(FeverBoosterArrowConfig{.IsEnabled = false});
  const ConfigOverride even(KWZNewLevelsConfig{.platformOffset = 10, .IsNewPlatformOffset = true});
  generator_->CreateLevelFromScriptableObject(level);
  EXPECT_EQ(tower_->boostCount, 0);
  EXPECT_EQ(tower_->finishCoordY, -30);

  for (const LevelType treasure : {LevelType::MISSION, LevelType::ASRM}) {
    LevelDataBuilder::BuildFor(treasure);
    generator_->CreateLevelFromScriptableObject(level);
    EXPECT_EQ(tower_->boostCount, 1) << "a level with collectables must have its boosts";
  }
}

TEST_F(BuildingTest, LevelsAreBuiltWithADisabledGenerator) {
  generator_->Object().Destroy();
  GameObject& object = Scenes::Active().AddObject("Generator");
  object.SetActive(false);
  LevelGenerator& generator = object.Add<LevelGenerator>();
  generator.levelGeneratorSettings = &settings_;
  generator.SetEnabled(false);
  object.SetActive(true);
  levels_->CreateLevelFromScriptableObject(LevelScriptableObject(), false);
  EXPECT_EQ(tower_->platforms.size(), 1u) << "only the finish may be built";
}

TEST_F(BuildingTest, ShortenedLevelsHaveNoBoostBelowTheFinish) {
  LevelScriptableObject level;
  for (int i = 0; i < 4; ++i) level.AddPlatform(PlatformData(0, 0, 0, 0));
  for (const float height : {-20.0f, -50.0f}) level.AddBoost(BoostData(0, {0, height, 0}, {}));
  for (const auto& [factor, boosts] : {std::pair(1.0f, 2), std::pair(0.5f, 1)}) {
    const ConfigOverride length(LevelLength{.Factor = factor});
    generator_->CreateLevelFromScriptableObject(level);
    EXPECT_EQ(tower_->boostCount, boosts) << factor;
  }
}

TEST_F(BuildingTest, BoostsWithAnUnknownTemplateAreSkipped) {
  LevelFile file;
  ASSERT_TRUE(FromJson(R"({"platforms": [{}], "boosts": [{"boostPrefab": "Thing"}, {"boostPrefab": "Thnig"}]})", file));
  for (const BoostData& boost : file.boosts) EXPECT_EQ(boost.BoostID(), -1);
  const LogCapture log;
  generator_->CreateLevelFromScriptableObject(file.Level("level"));
  EXPECT_EQ(tower_->boostCount, 1) << "an unknown template must not be replaced by another one";
  EXPECT_TRUE(log.Has("Could not find boost prefab, BoostID=-1"));
}

TEST_F(BuildingTest, LevelDataIsUsedIfItExistsAndIsEnabled) {
  const LevelGroupScriptableObject& group = Group("group", 2);
  LevelDataAsset asset{.source = group.levels[0], .request = {}, .level = {}, .lockedRings = {}};
  asset.level.rings.resize(5);
  data_.levels = {nullptr, &asset};
  const auto ringsOf = [&](int level) {
    generator_->CreateLevelFromScriptableObject(*group.levels[static_cast<std::size_t>(level)]);
    return tower_->platforms.size() - 1;
  };
  EXPECT_EQ(ringsOf(0), 1u);
  const ConfigOverride on(VTL_DataDrivenLevelsConfig{.isEnabled = true});
  EXPECT_EQ(ringsOf(0), 5u);
  EXPECT_EQ(ringsOf(1), 1u);
}

TEST_F(BuildingTest, CoinsArePlacedInGaps) {
  LevelData level;
  level.rings = {Ring("####....########....####")};
  const LevelScriptableObject source;
  const LevelDataAsset asset{.source = &source, .request = {}, .level = level, .lockedRings = {}};
  data_.levels = {&asset};  // used even while the feature is off, since the source has no rings of its own
  CoinsCollecting coins;
  coins.IsEnabled = true;
  coins.FreqPerPlatform = 1.1f;
  coins.LayersInPlatform = 3;
  const ConfigOverride many(coins);
  tower_->Place().SetRotation(Rotation::Yaw(90));
  generator_->CreateLevelFromScriptableObject(source);
  std::vector<float> heights;
  for (const Ref<Coin>& coin : All<Coin>()) {
    heights.push_back(coin->home.y);
    EXPECT_NEAR(coin->Place().Rotation().ToEuler().y, 0, 0.001)
        << "coins must hang upright, even if the tower is turned";
  }
  // 3 above the ring, then -2, 5 and 12 relative to this height.
  EXPECT_EQ(heights, (std::vector<float>{1, 8, 15, 1, 8, 15}));
}

// ---- choosing a level ----

TEST_F(BuildingTest, ChoosesTheConfiguredLevelGroup) {
  for (int i = 0; i < 27; ++i) levels_->levelGroupScriptableObjects.push_back(&Group(Format("{}", i), 40));
  const auto played = [&](int index) {
    levels_->CreateLevelByLevelIndex(index, false);
    const LevelScriptableObject* const resolved = levels_->TryResolveNormalLevelForReuse(index);
    EXPECT_EQ(resolved, levels_->CurrentLevelSO());
    return Played();
  };
  EXPECT_EQ(played(0), "17 0");
  EXPECT_EQ(played(18), "17 18");
  EXPECT_EQ(played(19), "18 19");
  EXPECT_EQ(played(30), "19 30");
  EXPECT_EQ(played(45), "17 5");
  EXPECT_EQ(levels_->CurrentGroup()->name, "17");

  ZNT_LevelsTest test;
  test.Enabled = true;
  test.To = 20;
  const ConfigOverride tested(test);
  EXPECT_EQ(played(19), "22 19");
  EXPECT_EQ(played(20), "18 20");

  const ConfigOverride themed(KWZThematicsLevelsConfig{.FirstLevel = true});
  EXPECT_EQ(played(0), "22 0");
  EXPECT_EQ(levels_->levelType, LevelType::FRUITS) << "the type must be that of the level";
  EXPECT_EQ(played(1), "22 1");
  EXPECT_EQ(LevelManager::CurrentType(), LevelType::NORMAL);
}

TEST_F(BuildingTest, UsesTheDefaultGroupWhenTheConfiguredOneIsMissing) {
  levels_->levelGroupScriptableObjects = {&Group("empty", 0), &Group("usual", 3)};
  levels_->defaultLevelGroup = 1;
  ZNT_LevelsTest test;
  test.Enabled = true;
  test.LevelGroupindex = 99;
  const ConfigOverride wrong(test);
  const LogCapture log;
  levels_->CreateLevelByLevelIndex(1, false);
  EXPECT_EQ(Played(), "usual 1");
  EXPECT_TRUE(log.Has("no level group 99"));
  EXPECT_EQ(levels_->TryResolveNormalLevelForReuse(1), nullptr);

  levels_->defaultLevelGroup = 0;
  levels_->CreateLevelByLevelIndex(1, false);
  EXPECT_EQ(Played(), "usual 1");
}

TEST_F(BuildingTest, PlaysBossAndBonusLevels) {
  levels_->bossGroupScriptableObjects = {&Group("a", 2), &Group("b", 2), &Group("c", 2)};
  levels_->asmrGroupScriptableObjects = {&Group("bonus", 2, true)};
  KWZExoticLevelsRemoteConfig exotic;
  exotic.BOSSgroupIndex = 7;
  const ConfigOverride last(exotic);
  levels_->CreateBossLevelFromScriptableObject(3, false);
  EXPECT_EQ(Played(), "c 1");
  EXPECT_EQ(levels_->levelType, LevelType::BOSS);
  EXPECT_EQ(levels_->exoticLevelNumber, 3);
  EXPECT_FALSE(levels_->isBonus);

  levels_->CreateAsmrLevelFromScriptableObject(0, false);
  EXPECT_EQ(Played(), "bonus 0");
  EXPECT_TRUE(levels_->isBonus);
  levels_->PrepareForNewLevel();
  EXPECT_EQ(Played(), "none");
  EXPECT_EQ(levels_->exoticLevelNumber, -1);

  LevelChoice::Choose(LevelType::BOSS);
  EXPECT_EQ(levels_->TryResolveSelectedLevelForReuse()->name, "c 0");
  LevelChoice::RequestMission();
  EXPECT_EQ(levels_->TryResolveSelectedLevelForReuse(), nullptr);
}

TEST_F(BuildingTest, TheLevelTypeIsSetWhileTheLevelIsBuilt) {
  const LevelGroupScriptableObject& group = Group("group", 1);
  assets_.back().AddBoost(BoostData(0, {}, {}));
  const ConfigOverride noBoosts(FeverBoosterArrowConfig{.IsEnabled = false});
  levels_->CreateMissionLevelFromScriptableObject(*group.levels[0]);
  EXPECT_EQ(tower_->boostCount, 1) << "a mission must have its gems, even if boosts are off";

  LevelDataAsset asset{.source = group.levels[0], .request = {}, .level = {}, .lockedRings = {}};
  asset.level.rings.resize(5);
  const LevelDataGeneratorSettings usual;
  data_.levels = {&asset};
  data_.generator = &usual;
  levels_->levelGroupScriptableObjects = {&group};
  levels_->defaultLevelGroup = 0;
  const ConfigOverride fromData(VTL_DataDrivenLevelsConfig{.isEnabled = true});
  VTL_DynamicDifficultyConfig help;
  help.isEnabled = true;
  help.fromLevel = help.staticFromLevel = help.staticAssist = 1;
  const ConfigOverride forAll(help);
  levels_->CreateLevelByLevelIndex(0, false);
  EXPECT_EQ(DynamicDifficulty::Current().assist, 1);
  const ConfigOverride themed(KWZThematicsLevelsConfig{.FirstLevel = true, .FirstLevelGroupIndex = 0});
  levels_->CreateLevelByLevelIndex(0, false);
  EXPECT_EQ(DynamicDifficulty::Current().assist, 0) << "a themed level must not be adapted";
}

TEST_F(BuildingTest, ReportsAllClearOnlyWithoutErrors) {
  levels_->levelGroupScriptableObjects = {&Group("group", 2)};
  {
    const LogCapture log;
    levels_->Check();
    EXPECT_TRUE(log.Has("All Clear !"));
  }
  assets_.back().AddPlatform(PlatformData(3, 1, 0, 0));
  const LogCapture log;
  levels_->Check();
  EXPECT_TRUE(log.Has("Error at : group 1, platform pool : 3, platform id : 1"));
  EXPECT_FALSE(log.Has("All Clear !"));
}

// ---- colours ----

TEST_F(BuildingTest, AThemeColoursTheLevelUntilTheNextOne) {
  Material& ball = Material::Named("ball");
  Material &sky = Material::Named("plain"), &picture = Material::Named("gold");
  Renderer& background = Scenes::Active().AddObject("Sky").Add<Renderer>();
  background.SetMaterial(sky);
  themes_->Object().Destroy();  // a new manager, since the background is stored when the manager is created
  GameObject& object = Scenes::Active().AddObject("Themes");
  object.SetActive(false);
  themes_ = object.Add<ThemeManager>();
  themes_->bg = background;
  themes_->mcMat = ball;
  object.SetActive(true);

  ColorTheme red, plain;
  red.mcColor = {Color::Black, {1, 0, 0}, Color::White};
  red.useBackgroundImage = true;
  red.backgroundMat = picture;
  const std::vector<const ColorTheme*> list = {&plain, &red, &plain};
  const Color before = ball.Color("_MidColor");
  Scenes::Active().AddObject("Colours").Add<colorSchemen>().mcRef = ball;
  colorSchemen::Instance()->SetEnabled(false);         // disabled, since it has no schemes here
  ball.ColorTo("_MidColor", before, 0.5f).Play(ball);  // as at the beginning of a level
  themes_->SelectColorTheme(7, list, LevelType::BOSS, true);
  EXPECT_EQ(themes_->colorTheme, &red);
  EXPECT_EQ(background.SharedMaterial(), Ref<Material>(picture));
  EXPECT_EQ(ball.Color("_MidColor"), before) << "the change to the level's own colours must end first";
  for (int i = 0; i < 12; ++i) Loop::RunFrame(0.01);
  EXPECT_EQ(ball.Color("_MidColor"), Color(1, 0, 0));
  Loop::RunFrame(0.1);
  EXPECT_EQ(ball.Color("_MidColor"), Color(1, 0, 0)) << "the level's own colours must not come back";

  themes_->PrepareForNewLevel();
  EXPECT_FALSE(themes_->used);
  EXPECT_EQ(background.SharedMaterial(), Ref<Material>(sky));
  themes_->SelectColorTheme(2, {}, LevelType::ASRM, true);
  EXPECT_FALSE(themes_->used);
}

TEST_F(BuildingTest, AGradientColoursTheRingsFromTopToBottom) {
  LevelScriptableObject level;
  for (int i = 0; i < 10; ++i) level.AddPlatform(PlatformData(0, 0, 0, 0));
  generator_->CreateLevelFromScriptableObject(level);
  ColorTheme theme;
  theme.useGradient = true;
  theme.gradient = Gradient({{0, {0, 0.5f, 0}}, {1, {1, 0.5f, 0}}});
  themes_->SetColorTheme(&theme);
  const auto lit = [&](std::size_t i) { return tower_->platforms[i]->Get<Renderer>()->overrides.Color("_MidColor"); };
  EXPECT_NEAR(lit(0).r, 0.15f, 0.001);
  EXPECT_NEAR(lit(9).r, 1.5f, 0.001);
  EXPECT_NEAR(lit(9).g, 0.75f, 0.001);
  EXPECT_FALSE(tower_->platforms[10]->Get<Renderer>()->overrides.Has("_MidColor")) << "the finish must not be coloured";
}

}  // namespace
}  // namespace game
