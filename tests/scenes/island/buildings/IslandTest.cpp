// The island of the second mode: building, repairs, and attacks on rivals.
#include <gmock/gmock.h>

#include <filesystem>

#include "BaseTest.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/Cutout.h"
#include "game/island/buildings/Diorama.h"
#include "game/island/fights/BallInAttack.h"
#include "game/island/fights/BotProfiles.h"
#include "game/island/rounds/TowerColours.h"
#include "game/parts/islandcommands/GSUIEventHandler.h"
#include "game/parts/islanddata/Dioramas.h"
#include "game/parts/islanddata/RaidData.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/run/tower/ColorSchemeAsset.h"

namespace game {
namespace {

class IslandTest : public BaseTest {
 protected:
  IslandTest() { player.cashResource.Add(100'000'000, true); }
  const std::vector<int>& CostsOf(std::size_t segment) const {
    return Economy::Current().SegmentsOf(player.currentTowerLevel).at(segment).costs;
  }
  void BuildAll() {
    for (std::size_t i = 0; i < 5; ++i) player.currentTowerSegmentLevels[i] = static_cast<int>(CostsOf(i).size());
  }
  void Shoot(bool blocked) {
    player.currentTowerLevel = 1;  // past the scripted first rounds
    Economy::Current().attackFailRate = blocked ? 2 : -1;
    base->ShowEnemy(true);  // no video is offered for a revenge
    EXPECT_TRUE(base->ball->Object().IsActive());
    Run(0.5);
    base->Attack(2);
    for (int i = 0; i < 28; ++i) {
      Look(Format("{}{:02}", blocked ? "block" : "hit", i));
      Run(0.1);
    }
  }
};

TEST_F(IslandTest, ABuildingGrowsForItsPriceAndPaysStars) {
  const int cash = player.cashResource.amount, price = CostsOf(1)[0];
  EXPECT_FALSE(base->Shown()->GetItem(1).IsActive());
  base->Build(1);
  EXPECT_EQ(player.currentTowerSegmentLevels, (std::vector{0, 1, 0, 0, 0}));
  EXPECT_EQ(player.cashResource.amount, cash - price);
  EXPECT_TRUE(base->Shown()->GetItem(1).IsActive());
  Run(0.2);
  Look("built");
  EXPECT_EQ(rounds->Count(Format("SYSTEM ADD STAR|{}", Economy::Current().GetSegmentReward(0).rewardStar)), 1);

  player.cashResource.Add(0, true);
  base->Build(1);
  EXPECT_EQ(player.currentTowerSegmentLevels[1], 1);
  EXPECT_EQ(rounds->Count("CORE MODE lobby"), 1);
}

TEST_F(IslandTest, ARepairIsOnePurchaseAndKeepsTheLevel) {
  player.currentTowerSegmentLevels = {1, 2, 3, 3, 1};
  const std::string rival = BotProfiles::Instance().Profiles[2].Username;
  for (int i = 0; i < 2; ++i) player.DamageBuilding(0, rival, 3);
  player.DamageBuilding(0, "nobody", 0);
  base->ShowBase();
  Run(1);
  Look("damaged");
  EXPECT_FALSE(base->Shown()->GetItem(3).IsActive());

  const int cash = player.cashResource.amount;
  base->Build(3);
  EXPECT_EQ(cash - player.cashResource.amount, RaidData::Current().GetRepairCost(3, 2, CostsOf(3)));
  EXPECT_EQ(player.currentTowerSegmentLevels[3], 3);
  EXPECT_EQ(player.damageBuildingPlayerInfo.GetBuildingDamage(0, 3), 0);
  EXPECT_TRUE(base->Shown()->GetItem(3).IsActive());
  Run(0.6);
  Look("repaired");
}

TEST_F(IslandTest, AFireIsHiddenByBuildingsInFrontOfIt) {
  player.currentTowerSegmentLevels = {3, 3, 3, 3, 3};
  player.DamageBuilding(0, "nobody", 2);  // the lighthouse
  base->ShowBase();
  Run(0.1);
  int flames = 0;
  for (const Ref<Cutout>& picture : base->Shown()->Object().FindAllBelow<Cutout>()) {
    if (picture->Sprite() != "icons/fire") continue;
    ++flames;
    EXPECT_LT(picture->Place().Position().z, base->Shown()->GetItem(2).Place().Position().z);
    EXPECT_GT(picture->Place().Position().z, base->Shown()->GetItem(3).Place().Position().z);
  }
  EXPECT_GT(flames, 0);
}

TEST_F(IslandTest, TheLastBuildingLeadsToTheNextIsland) {
  BuildAll();
  --player.currentTowerSegmentLevels[4];
  player.DamageBuilding(0, "nobody", 0);
  EXPECT_FALSE(base->ShouldUpgradeTower());
  player.RepairTowerSegment(0, 0);
  base->ShowBase();
  base->Build(4);
  EXPECT_EQ(player.currentTowerLevel, 1);
  EXPECT_EQ(player.currentTowerSegmentLevels, std::vector(5, 0));
  Run(0.5);
  Look("complete");
  const Ref<GameObject> cover = First<GSUIEventHandler>()->frontCover;
  const auto isOver = [&] { return rounds->Count("UI FRONT_BLOCKER HIDE") > 0; };
  EXPECT_FALSE(RunUntil(14, [&] { return isOver() || !cover->IsActive(); }) && !isOver())
      << "the cover must block touches until the change is over";
  EXPECT_TRUE(isOver());
  EXPECT_EQ(rounds->Count("UI SET_DATA_TO PanelSaga|UPDATE|1"), 1);
  EXPECT_EQ(rounds->Count("UI SET_DATA_TO PanelSaga|FOCUS|0"), 1);
  EXPECT_EQ(rounds->Count("UI SET_DATA_TO PanelSaga|UNLOCK"), 1);
  Look("next");
}

TEST_F(IslandTest, TheLastRepairLeadsToTheNextIsland) {
  BuildAll();
  player.DamageBuilding(0, "nobody", 0);
  base->ShowBase();
  base->Build(0);
  EXPECT_EQ(player.currentTowerLevel, 1);
  EXPECT_EQ(rounds->Count(Format("SYSTEM ADD CASH|{}", Economy::Current().GetTowerReward(0).rewardCash)), 1);

  player.SetDebugDioramaLevel(100);  // no island follows the last one, and its reward is paid once
  BuildAll();
  const int last = player.currentTowerLevel, cash = player.cashResource.amount;
  player.DamageBuilding(last, "nobody", 0);
  base->Build(0);
  EXPECT_LT(player.cashResource.amount, cash);

  const std::string reward = Format("SYSTEM ADD CASH|{}", Economy::Current().GetTowerReward(last).rewardCash);
  EXPECT_EQ(rounds->Count(reward), 0);
  --player.currentTowerSegmentLevels[4];
  player.DamageBuilding(last, "nobody", 0);
  base->Build(4);
  EXPECT_EQ(rounds->Count(reward), 0);
  player.LoadData(false);  // as at the next start
  for (int repair = 0; repair < 2; ++repair) {
    base->Build(0);
    EXPECT_EQ(rounds->Count(reward), 1);
    player.DamageBuilding(last, "nobody", 0);
  }
  base->Build(0);

  Run(12);
  rounds->sent.clear();
  --player.currentTowerSegmentLevels[4];
  base->Build(4);
  Run(12);
  EXPECT_EQ(rounds->Count("SOUND PLAY_SFX TOWER"), 1);
  EXPECT_EQ(rounds->Count("UI SET_DATA_TO PanelSaga|FOCUS|"), 1)
      << "after the last island, the list must announce further islands";
  EXPECT_EQ(rounds->Count("UI SET_DATA_TO PanelSaga|UNLOCK"), 0);
}

TEST_F(IslandTest, AHitDestroysTheBuildingAndPays) {
  const int cash = player.cashResource.amount;
  Shoot(false);
  EXPECT_FALSE(base->Shown()->GetItem(2).IsActive());
  EXPECT_GT(base->GetLastAttackReward(), 0);
  EXPECT_EQ(player.cashResource.amount, cash + base->GetLastAttackReward());
  for (int i = 0; i < 30; ++i) {
    Run(0.1);
    EXPECT_NEAR(base->Shown()->Place().LocalPosition().x, 0, 0.1) << "the island must be back at its place";
  }
  EXPECT_EQ(rounds->Count("CORE MODE ingame_resume"), 1);
}

TEST_F(IslandTest, AShieldHalvesTheRewardOfAnAttack) {
  Economy::Current().attackPayTable = {{.percent = 1, .amount = 5}};
  Economy::Current().towerRewards = {{.rewardCashMultiplier = 1}};
  Shoot(true);
  EXPECT_EQ(base->GetLastAttackReward(), 2);  // half of 5, rounded to even
  EXPECT_EQ(rounds->Count("SOUND PLAY_SFX SHIELD_IMPACT"), 1);
}

TEST_F(IslandTest, ABlockedAttackEndsWithoutAVideoOffer) {
  First<GSUIEventHandler>()->GetScreenContainerByName("PanelAttackRV")->Object().Destroy();
  player.currentTowerLevel = 1;  // past the scripted first rounds
  Economy::Current().attackFailRate = 2;
  base->camera = nullptr;  // also prevents the camera shake
  base->ShowEnemy(false);
  base->Attack(2);
  Run(6);
  EXPECT_EQ(rounds->Count("CORE MODE ingame_resume"), 1);
}

TEST_F(IslandTest, KillTweenStopsTweensStartedByOthers) {
  Diorama& island = *base->Shown();
  island.Place().ScaleTo(2, 0.5f).Play(base);
  island.KillTween();
  Run(0.6);
  EXPECT_EQ(island.Place().Scale().x, 1);
}

TEST_F(IslandTest, AnIslandSwaysAtItsCurrentPlace) {
  Transform& island = base->Shown()->Place();
  island.SetLocalPosition(island.LocalPosition() + Vec3{2, 0, 0});  // moved as by a shake
  float lowest = 0, highest = -1;
  for (int i = 0; i < 40; ++i) {
    Run(0.1);
    EXPECT_EQ(island.LocalPosition().x, 2);
    lowest = std::min(lowest, island.LocalPosition().y);
    highest = std::max(highest, island.LocalPosition().y);
  }
  EXPECT_NEAR(lowest, -1, 0.02);
  EXPECT_NEAR(highest, 0, 0.02);
}

TEST_F(IslandTest, ABuildingWobblesOnlyWhenItsPictureIsTouched) {
  player.currentTowerSegmentLevels = {4, 0, 0, 0, 0};  // a mill
  base->ShowBase();
  Run(1);
  const Transform& mill = base->Shown()->GetItem(0).Place();
  const float size = mill.Scale().x;
  const std::pair<Vec3, bool> places[] = {{{0, 100, 0}, true}, {{165, 225, 0}, true}, {{95, 330, 0}, false}};
  for (const auto& [place, wobbles] : places) {  // the wall, the end of a sail, and the sky beside the roof
    const Vec3 pixel = Camera::Main()->ToScreen(mill.ToWorld(place));
    Input::Report(Input::Touch::Press, {pixel.x, pixel.y});
    Run(0.1);
    EXPECT_EQ(mill.Scale().x != size, wobbles) << place.x << " " << place.y;
    Input::Report(Input::Touch::Release, {pixel.x, pixel.y});
    Run(0.5);
  }
}

// What an island needs in addition to its lines in "tables/island/islands.json".
TEST_F(IslandTest, EveryIslandIsComplete) {
  const std::vector<DioramaInfo>& islands = Dioramas::Instance().dioramas;
  const Economy& prices = Economy::Current();
  EXPECT_EQ(prices.towers.size(), islands.size()) << "each island needs prices";
  EXPECT_EQ(prices.towerRewards.size(), islands.size());
  std::vector<std::string> themes;
  for (const ColorSchemeAsset* theme : First<TowerColours>()->themes) themes.push_back(theme->name);

  for (int island = 0; island < std::ssize(islands); ++island) {
    const DioramaInfo& info = Dioramas::Instance().At(island);
    SCOPED_TRACE(info.dioramaName);
    EXPECT_THAT(themes, testing::Contains(info.theme));
    EXPECT_NE(LocalizationManager::GetStringOr(info.TitleKey(), ""), "") << "there is no text for " << info.TitleKey();
    std::vector<std::string> pictures = {"moulded/" + info.ground, "islands/" + info.ground};
    ASSERT_EQ(info.segments.size(), 5u);
    for (std::size_t i = 0; i < info.segments.size(); ++i) {
      const DioramaElement& segment = info.segments[i];
      SCOPED_TRACE(segment.name);
      EXPECT_THAT(info.backToFront, testing::Contains(segment.name));
      EXPECT_EQ(segment.items.size(), prices.SegmentsOf(island)[i].costs.size());
      EXPECT_EQ(segment.items.size(), segment.heights.size());
      EXPECT_EQ(segment.items.size() + 1, segment.thumbnails.size());
      for (const std::string& item : segment.items) pictures.push_back("moulded/" + item);
      for (const std::string& thumbnail : segment.thumbnails) pictures.push_back("thumbs/" + thumbnail);
    }
    std::erase_if(pictures,
                  [](const std::string& it) { return std::filesystem::exists("assets/sprites/" + it + ".png"); });
    EXPECT_THAT(pictures, testing::IsEmpty()) << "these pictures are missing in assets/sprites/";
    player.currentTowerLevel = island;
    player.currentTowerSegmentLevels = {4, 3, 4, 2, 4};
    base->ShowBase();
    Run(0.1);
    Look(Format("island{:02}", island));
  }
}

}  // namespace
}  // namespace game
