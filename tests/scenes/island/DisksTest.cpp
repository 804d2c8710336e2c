// How the disks of the second mode's tower are drawn.
#include "Rounds.h"
#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/tween/Animator.h"
#include "game/common/config/MasterConfigs.h"
#include "game/island/rounds/ChunkSetting.h"
#include "game/island/rounds/CollectibleItem.h"
#include "game/island/rounds/Disk.h"
#include "game/island/rounds/FinalDiskSkill.h"
#include "game/parts/islanddata/Dioramas.h"
#include "game/run/finish/DiskSkillLabel.h"
#include "game/run/finish/FinalDiskLuck.h"

namespace game {
namespace {
using Pools = std::vector<int>;

struct DisksTest : RoundTest {
  DisksTest() {
    setting.minDiskAmount = 10;
    setting.maxDiskAmount = 11;
    setting.IsFinishDiskLuck = setting.IsEndChunkStay = true;
    generator.chunkSetting = &setting;
  }
  Pools PoolsOf(std::size_t chunk) {
    Pools pools;
    for (const ChunkData& data : generator.Chunks()[chunk]) pools.push_back(data.difficultyID);
    return pools;
  }
  ChunkSetting setting;
  ChunkGenerator& generator = *Disks().chunkGenerator;
};

TEST_F(DisksTest, AChunkGetsHarderTowardItsReward) {
  generator.Reset();
  EXPECT_EQ(PoolsOf(0), (Pools{0, 1, 1, 1, 2, 2, 2, 3, 3, 5}));
  EXPECT_EQ(PoolsOf(1), (Pools{1, 1, 1, 2, 2, 2, 3, 3, 3, 5}));  // the ball waits where the previous chunk ended
  setting.IsEndChunkStay = false;
  setting.difficultyEasy = 0;
  generator.Reset();
  EXPECT_EQ(PoolsOf(1), (Pools{0, 1, 1, 1, 1, 3, 3, 3, 3, 5}));  // a pool without a share is left out
  setting.difficultyBegin = setting.difficultyMid = setting.difficultyHard = 0;
  generator.Reset();
  EXPECT_EQ(PoolsOf(0), (Pools{0, 1, 1, 1, 1, 1, 1, 1, 1, 5}));  // without any shares only easy disks follow
  setting.difficultyHard = 1;
  PlayerInfo::Instance().stealTutorial = "steal_3";
  generator.Reset();
  EXPECT_EQ(PoolsOf(0), (Pools{0, 1, 1, 1, 1, 1, 1, 1, 1, 5}));  // no deadly disks during the lessons
  setting.minDiskAmount = setting.maxDiskAmount = 0;
  generator.Reset();
  EXPECT_GE(PoolsOf(0).size(), 2u);
}

TEST_F(DisksTest, AnInactiveTowerCanBeBuiltWithOneKindOfReward) {
  GameObject& object = Scenes::Active().AddObject("Disks");
  object.SetActive(false);
  ChunkGenerator& asleep = object.Add<ChunkGenerator>();
  asleep.pools = generator.pools;
  asleep.pools[ChunkGenerator::Finish] = {Template::Named("Skill disk")};  // the game's setting asks for the second one
  asleep.Reset();
  ASSERT_EQ(asleep.Chunks().size(), 3u);
  EXPECT_EQ(asleep.Chunks()[0].back().disk->MadeFrom(), Template::Named("Skill disk"));
}

TEST_F(DisksTest, WindingTowersWorkWithOneKindOfDisk) {
  VortelMasterASMRConfig winding;
  winding.IsAsmrEnabled = true;
  const ConfigOverride on(winding);
  generator.pools[ChunkGenerator::Asmr].resize(1);
  generator.Reset();
  EXPECT_EQ(generator.Chunks().size(), 3u);
  rounds->run->Reset();
  const auto heights = [&] {
    std::vector<float> all;
    for (const ChunkData& data : generator.Chunks()[0]) all.push_back(data.disk->Place().Position().y);
    all.resize(3);
    return all;
  };
  const std::vector<float> before = heights();
  PlayerInfo::Instance().OnTowerInfoChanged.Raise();  // raised when the player builds something
  EXPECT_EQ(heights(), before);
  for (int passed = 0; passed < 4; ++passed) {  // the next disk is always at the same place
    generator.ResetPosition();
    EXPECT_FLOAT_EQ(generator.GetLastDisk()->Place().Position().y, before[0]) << passed;
    generator.AddDiskIndex();
  }
}

TEST_F(DisksTest, AWindingTowerTurnsBackInTheMiddle) {
  VortelMasterASMRConfig winding;
  winding.IsAsmrEnabled = true;
  const ConfigOverride on(winding);
  setting.minAsmrDiskAmount = 11;
  setting.maxAsmrDiskAmount = 12;
  setting.asmrMinDiskRotation = setting.asmrMaxDiskRotation = 15;
  generator.Reset();
  const ChunkGenerator::Chunk& chunk = generator.Chunks()[0];
  std::vector<float> steps;
  for (std::size_t i = 2; i + 1 < chunk.size(); ++i) steps.push_back(chunk[i].angle - chunk[i - 1].angle);
  EXPECT_EQ(steps, (std::vector<float>{15, 15, 15, -15, -15, -15, -15, -15}));
}

TEST_F(DisksTest, CollectedItemsReturnToTheirPool) {
  generator.Reset();
  const auto count = [&] { return std::ranges::count(generator.Chunks()[0], true, &ChunkData::HasCollectible); };
  EXPECT_EQ(count(), setting.collectibleAmount);
  for (const ChunkData& data : generator.Chunks()[0]) {
    if (!data.HasCollectible) continue;
    const Vec3 place = data.collectible->Place().Position();
    EXPECT_NEAR(std::hypot(place.x, place.z), 8.6f, 0.01f);  // in the path of the ball
    generator.RemoveCollectible(*data.collectible->Get<CollectibleItem>());
  }
  EXPECT_EQ(count(), 0);
}

TEST_F(DisksTest, OnlyAFewUnusedItemsAreKept) {
  generator.collectiblePrefabs.resize(1);
  generator.Reset();
  const auto count = [&] {
    return std::ranges::count_if(generator.collectibleContainer->Children(), [&](const Transform* it) {
      return it->Object().MadeFrom() == generator.collectiblePrefabs[0];
    });
  };
  EXPECT_EQ(count(), 3 * setting.collectibleAmount);
  for (const ChunkGenerator::Chunk& chunk : generator.Chunks()) {
    for (const ChunkData& data : chunk) {
      if (data.collectible) generator.RemoveCollectible(*data.collectible->Get<CollectibleItem>());
    }
  }
  Run(0.1);
  EXPECT_EQ(count(), 4);
}

TEST_F(DisksTest, AnIslandMayHaveItsOwnDiskMaterial) {
  std::string& material = const_cast<DioramaInfo&>(Dioramas::Instance().At(0)).diskMaterial;
  material = "gold";
  generator.Reset();
  material.clear();
  const auto isGolden = [](const ChunkData& data) {
    return std::ranges::any_of(data.disk->FindAllBelow<Renderer>(), [](const Ref<Renderer>& look) {
      return look->SharedMaterial() == Ref<Material>(Material::Named("gold"));
    });
  };
  const ChunkGenerator::Chunk& chunk = generator.Chunks()[0];
  EXPECT_TRUE(std::ranges::all_of(chunk.begin(), chunk.end() - 1, isGolden));
}

TEST_F(DisksTest, ADiskCanBreakWithoutTheBall) {
  generator.Reset();
  EXPECT_EQ(generator.GetChunkData(99, 3).disk->Get<Disk>()->diskType, Disk::DiskType::Begin);
  for (const auto& [breaksLikeRings, isAlone] : {std::pair(true, false), {false, false}, {true, true}, {false, true}}) {
    const Ref<GameObject> disk = generator.GetChunkData(ChunkGenerator::Easy, 0, 40).disk;
    if (isAlone) disk->Place().SetParent(nullptr, Transform::Keep::World);
    const Ref<GameObject> piece = disk->Place().Children().front()->Object();
    const Vec3 before = piece->Place().Position();
    const Ref<GameObject> late = disk->AddChild("Flag");  // added after the disk was made
    const Animator& movement = disk->Add<Animator>();
    disk->Get<Disk>()->breaksLikeRings = breaksLikeRings;
    disk->Get<Disk>()->StartDestroyAnimation();
    EXPECT_FALSE(movement.IsEnabled());  // otherwise it would move the fragments
    Run(0.4);
    EXPECT_TRUE(disk);
    EXPECT_GT((piece->Place().Position() - before).Length(), 5);
    EXPECT_GT((late->Place().Position() - before).Length(), 5);
    EXPECT_TRUE(RunUntil(5, [&] { return !disk && !piece && !late; }));
  }
}

TEST_F(DisksTest, EachLandingLeavesASplat) {
  rounds->run->Object().SetActive(false);
  for (int i = 0; i < 30; ++i) {  // more than the number of splats
    const Ref<GameObject> disk = generator.GetChunkData(ChunkGenerator::Easy, 0).disk;
    Collider& touched = *disk->FindBelow<Collider>();
    const std::size_t before = touched.Place().Children().size();
    generator.SetDecal({.mine = touched, .other = touched, .point = {}, .normal = {}}, 0, -8, Color::White, nullptr);
    EXPECT_EQ(touched.Place().Children().size(), before + 1) << i;
    disk->Destroy();  // also destroys the objects on it
    Run(0.02);
  }
}

TEST_F(DisksTest, ALabelShowsOnlyItsLatestPictures) {
  const Ref<DiskSkillLabel> label = Template::Named("Reward label").Copy(nullptr).Get<DiskSkillLabel>();
  for (int i = 0; i < 2; ++i) {
    label->SetData({{DiskLuckReward::RewardType::CASH, {{"", "icons/cash"}, {"", "icons/cash2"}}}});
    Run(0.1);
    EXPECT_EQ(label->spriteContainer->Children().size(), 4u);  // the reel has two more
  }
}

TEST_F(DisksTest, ALabelStopsAtItsLatestResult) {
  using enum DiskLuckReward::RewardType;
  const Ref<DiskSkillLabel> label = Template::Named("Reward label").Copy(nullptr).Get<DiskSkillLabel>();
  const auto shown = [&] {
    std::vector<std::size_t> places;
    const auto& pictures = label->spriteContainer->Children();
    for (std::size_t i = 0; i < pictures.size(); ++i) {
      if (pictures[i]->Object().IsActive()) places.push_back(i);
    }
    return places;
  };
  const std::vector<DiskSkillLabel::Entry> cash = {{CASH, {{"", "icons/cash"}, {"", "icons/cash2"}}}};
  label->SetData(cash);
  label->StartShuffle(CASH, 0);
  Run(1);
  label->StartShuffle(CASH, 1);
  Run(1.2);  // past the end of the first reel
  EXPECT_EQ(shown(), (std::vector<std::size_t>{2, 3}));
  Run(1);
  EXPECT_EQ(shown(), (std::vector<std::size_t>{1}));
  label->StartShuffle(CASH, 1);
  label->SetData(cash);
  Run(2);
  EXPECT_EQ(shown(), (std::vector<std::size_t>{0}));
}

TEST_F(DisksTest, EachSegmentOfASkillDiskHasItsReward) {
  static const DiskSkillData layout = {{{.piece = 2, .name = "5", .amount = 5}, {.name = "7", .amount = 7}}};
  for (const Template& label : {Template::Named("Small reward label"), Template()}) {
    const LogCapture log;
    GameObject& object = Scenes::Active().AddObject("Disk", {.position = {0, 500, 0}});
    FinalDiskSkill& disk = object.Add<FinalDiskSkill>();
    disk.diskSkillOddInfoList = {{&layout, 0.5f}, {nullptr, 0}};
    disk.diskSkillLabelPrefab = label;
    for (int i = 0; i < 4; ++i) {
      disk.diskItems.push_back(object.AddChild("Segment"));
      disk.diskItems.back()->Add<engine::SphereCollider>();
    }
    Run(0.05);
    std::vector<int> amounts;
    for (const Ref<GameObject>& segment : disk.diskItems) {
      const Ref<Collider> collider = segment->Get<Collider>();
      const DiskSkillItemData* const reward = disk.OnHitCollision({*collider, collider, {}, {}});
      amounts.push_back(reward ? reward->amount : 0);
    }
    EXPECT_EQ(amounts, (std::vector{5, 5, 7, 0}));
    EXPECT_EQ(object.FindAllBelow<DiskSkillLabel>().size(), label ? 2u : 0u);
    EXPECT_EQ(log.text, "");  // a label may have no picture
    object.Destroy();
  }
}

TEST_F(DisksTest, ATouchedWheelSlotLightsUpAndDips) {
  rounds->run->Object().SetActive(false);
  const Ref<FinalDiskLuck> wheel = Template::Named("Luck disk").Copy(nullptr).FindBelow<FinalDiskLuck>();
  Run(0.1);
  GameObject& slot = *wheel->diskItems[2];
  const auto color = [&] { return slot.Get<Renderer>()->overrides.Color("_MidColor"); };
  const Color before = color();
  const float height = slot.Place().Position().y;
  Collider& touched = *slot.FindBelow<Collider>();
  for (int i = 0; i < 2; ++i) {  // the second hit comes during the first animation
    wheel->OnBounced({.mine = touched, .other = touched, .point = {}, .normal = {}});
    EXPECT_GT(color().r, before.r);
    Run(0.3);
    EXPECT_NEAR(slot.Place().Position().y, height - 2, 0.1f);
  }
  Run(0.5);
  EXPECT_EQ(color(), before);
  EXPECT_NEAR(slot.Place().Position().y, height, 0.001f);
}

// In a level only the ball knows the wheel.
TEST_F(DisksTest, TheWheelReportsOnceAndSkipsUnknownSymbols) {
  rounds->run->Object().SetActive(false);
  Economy::Current().fixedDiskLuckReward.clear();
  Economy::Current().DEBUG_forceSymbolReward = true;  // otherwise the draw never ends
  const Ref<FinalDiskLuck> wheel = Template::Named("Luck disk").Copy(nullptr).FindBelow<FinalDiskLuck>();
  Run(1);
  const DiskLuckReward drawn = wheel->SetTargetIndex();
  int reports = 0;
  wheel->OnStop = [&](const DiskLuckReward& reward, DiskLuckReward::RewardType) {
    ++reports;
    EXPECT_EQ(reward.amount, drawn.amount);
  };
  Run(8);
  Economy::Current().DEBUG_forceSymbolReward = false;
  EXPECT_EQ(reports, 1);
  EXPECT_EQ(drawn.rewardType, DiskLuckReward::RewardType::CASH);
  EXPECT_EQ(drawn.amount, 100);
}

TEST_F(DisksTest, AWheelDeactivatedBrieflyStillReports) {
  rounds->run->Object().SetActive(false);
  for (const double until : {0.05, 1.7}) {  // before the wheel brakes, and after it has stopped
    const Ref<FinalDiskLuck> wheel = Template::Named("Luck disk").Copy(nullptr).FindBelow<FinalDiskLuck>();
    Run(5);
    wheel->SetTargetIndex();
    int reports = 0;
    wheel->OnStop = [&](const DiskLuckReward&, DiskLuckReward::RewardType) { ++reports; };
    Run(until);
    EXPECT_EQ(wheel->IsStopped(), until > 1);
    wheel->Object().SetActive(false);
    Run(0.1);
    wheel->Object().SetActive(true);
    Run(4);
    EXPECT_EQ(reports, 1) << until;
    wheel->Object().Destroy();
  }
}

}  // namespace
}  // namespace game
