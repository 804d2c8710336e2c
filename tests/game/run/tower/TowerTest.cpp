// The tower builds classic levels from bands of rings.
#include "base/Log.h"
#include "game/common/config/LookConfigs.h"
#include "game/common/config/TowerConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/levels/rings/GamePlatformView.h"
#include "game/levels/rings/TowerConfig.h"
#include "game/run/flow/GameManager.h"
#include "game/run/tower/Base.h"
#include "tests/game/run/ball/BallTest.h"

namespace game {
namespace {
using testing::ElementsAre;

class TowerTest : public BallTest {
 protected:
  static void SetUpTestSuite() {
    for (const char* name : {"Start", "Begin", "Easy", "Mid", "Hard", "Finish", "Block"}) {
      Templates().Add(name, [](GameObject& ring) {
        ring.Add<GamePlatformView>();
        Renderer& look = ring.Add<Renderer>();
        for (const int part : {0, 1}) look.SetMaterial(Material::Named("ball"), part);
      });
    }
  }
  TowerTest() {
    config_.finishPrefab = Template::Named("Finish");
    config_.reviveBlockPrefab = Template::Named("Block");
    config_.begin = {Template::Named("Begin")};
    config_.easy = {Template::Named("Easy")};
    config_.mid = {Template::Named("Mid")};
    config_.hard = {Template::Named("Hard")};
  }
  // Builds a level with these numbers of rings in its bands. The numbers are three times too large, as in the
  // configuration.
  Base& Build(int level, int begin, int easy, int mid, int hard) {
    config_.beginCount.assign(91, begin);
    config_.easyCount.assign(91, easy);
    config_.midCount.assign(91, mid);
    config_.hardCount.assign(91, hard);
    PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Set(level);
    GameObject& object = AddObject("Tower");
    GameObject& start = Template::Named("Start").Copy(object.Place());
    Base& tower = object.Add<Base>();
    tower.config = &config_;
    tower.platforms = {start};
    Run(0.01);
    return tower;
  }
  static std::vector<float> Heights(const Base& tower) {
    std::vector<float> heights;
    for (const Ref<GameObject>& ring : tower.platforms) heights.push_back(ring->Place().Position().y);
    return heights;
  }
  static std::string Rings(const Base& tower) {  // returns the first letters of the rings
    std::string all;
    for (const Ref<GameObject>& ring : tower.platforms) all += ring->Name()[0];
    return all;
  }

  TowerConfig config_;
};

TEST_F(TowerTest, PlacesItsBandsBelowEachOther) {
  Base& tower = Build(200, 5, 3, 6, 3);  // remainders of a division by three are ignored
  EXPECT_THAT(Heights(tower), ElementsAre(0, 0, -15, -30, -47.5f, -65, -83));
  EXPECT_EQ(tower.finishCoordY, -83);
  EXPECT_EQ(tower.platforms.back()->Get<GamePlatformView>()->platformType, PlatformType::Special);

  tower.Revive(2);
  EXPECT_EQ(Rings(tower).substr(2, 1), "B");
  EXPECT_EQ(tower.platforms[2]->Name(), "Block");
  EXPECT_EQ(tower.platforms[2]->Place().Position().y, -15);
  EXPECT_FALSE(tower.platforms[3]->IsActive());
}

TEST_F(TowerTest, TheTrunkReachesDownToTheFinish) {
  Base& tower = Build(0, 3, 0, 0, 0);
  GameObject& trunk = AddObject("Trunk");
  trunk.Place().SetScale({9, 1, 9});
  tower.mainBranch = trunk;
  tower.CreateLevel(0);
  EXPECT_EQ(tower.finishCoordY, -30) << "the finish must be below the rings of the previous level";
  EXPECT_EQ(trunk.Place().Position(), (Vec3{0, 30, 0}));
  EXPECT_EQ(trunk.Place().Scale(), (Vec3{9, 60, 9}));
}

TEST_F(TowerTest, EachLevelShowsTheConfiguredTrunk) {
  Base& tower = Build(0, 3, 0, 0, 0);
  tower.defaultBranchGraphic = AddObject("Plain trunk");
  tower.improvedBranchGraphic = AddObject("Fine trunk");
  for (const bool improved : {true, false}) {
    const ConfigOverride looks(ImprovedGraphicsConfig{.ImprovedGameplayGraphicsV2Enabled = improved});
    tower.ClearGeneratedLevel();
    tower.PrepareForNewLevel();
    EXPECT_EQ(tower.mainBranch, improved ? tower.improvedBranchGraphic : tower.defaultBranchGraphic);
    EXPECT_TRUE(tower.mainBranch->IsActive());
    EXPECT_EQ(tower.mainBranch->Place().Scale().y, 52.5f) << "the trunk must reach from above the start to the finish";
  }
}

TEST_F(TowerTest, EachLevelUsesTheConfiguredTrunkTransparency) {
  Base& tower = Build(0, 3, 0, 0, 0);
  tower.mainBranch = AddObject("Trunk");
  Renderer& look = tower.mainBranch->Add<Renderer>();
  look.SetMaterial(Material::Named("trunk"));
  tower.trunkTransparentMaterial = Material::Named("trunk fading");
  for (const float transparency : {0.4f, 1.0f}) {
    const ConfigOverride style(TrunkStyle{.Transparency = transparency});
    tower.ClearGeneratedLevel();
    tower.PrepareForNewLevel();
    EXPECT_EQ(look.SharedMaterial()->Number("_Transparency"), transparency);
  }
}

TEST_F(TowerTest, StartsTheAttemptWhenItIsTurnedFarEnough) {
  GameManager& game = AddObject("Game").Add<GameManager>();
  Base& tower = Build(0, 3, 0, 0, 0);
  AddBall().isActive = true;
  const struct {
    float yaw;
    bool starts;
  } cases[] = {{24, false}, {-24, false}, {26, true}};
  for (const auto& [yaw, starts] : cases) {
    tower.Place().SetLocalRotation(Rotation::Yaw(yaw));
    Run(0.01);
    EXPECT_EQ(game.playClicked, starts) << yaw;
  }
  game.playClicked = false;
  Run(0.01);
  EXPECT_FALSE(game.playClicked) << "a level must start only once";
}

TEST_F(TowerTest, SomeLevelsEndWithStartPlatforms) {
  Base& tower = Build(3, 2, 2, 2, 2);
  EXPECT_EQ(Rings(tower), "SSSSSSSSSSSFF");
  EXPECT_EQ(tower.platforms[11]->Place().Position(), tower.platforms[12]->Place().Position());
}

TEST_F(TowerTest, IsPlayableWithMissingTemplates) {
  config_.finishPrefab = {};
  config_.BonusEnd30Platforms = Template::Named("Block");
  const LogCapture log;
  Base& tower = Build(0, 6, 0, 0, 0);
  EXPECT_EQ(Rings(tower), "SBB");
  for (const Ref<GameObject>& ring : tower.platforms) EXPECT_TRUE(ring->IsActive()) << ring->Place().Position().y;
  EXPECT_EQ(tower.finishCoordY, -30) << "the bonus end must begin here";
  EXPECT_TRUE(log.Has("A ring is missing"));

  tower.platforms = {AddObject("Start without a template")};
  tower.CreateRewardLevel(10);
  EXPECT_EQ(tower.currentYOffset, -30) << "missing rings must leave no gap in the tower";
}

TEST_F(TowerTest, ALevelWithoutRingsKeepsItsStartPlatform) {
  config_.BonusEnd30Platforms = Template::Named("Block");
  Base& tower = Build(0, 2, 2, 2, 2);
  ASSERT_EQ(Rings(tower), "SF");
  EXPECT_TRUE(tower.startPlatform->IsActive()) << "the start platform must stay, although it is as low as the finish";
  EXPECT_FALSE(tower.platforms.back()->IsActive());
}

TEST_F(TowerTest, PreparesANewLevelInTheSameScene) {
  Base& tower = Build(0, 3, 0, 0, 0);
  const Ref<GameObject> start = tower.startPlatform, ring = tower.platforms[1];
  start->SetTag("Untagged");
  start->SetActive(false);
  for (const int part : {0, 1}) start->Get<Renderer>()->SetMaterial(Material::Named("splat"), part);
  start->Place().SetParent(nullptr, Transform::Keep::World);
  PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Set(5);
  tower.ClearGeneratedLevel();
  EXPECT_FALSE(ring);
  tower.PrepareForNewLevel();
  EXPECT_EQ(Base::currentLevel(), 5);
  EXPECT_EQ(start->Place().Parent().Get(), &tower.Place());
  EXPECT_TRUE(start->IsActive());
  for (const int part : {0, 1}) {
    EXPECT_EQ(start->Get<Renderer>()->SharedMaterial(part), Ref<Material>(Material::Named("ball"))) << part;
  }
  EXPECT_EQ(Rings(tower), "SBF");

  start->Destroy();
  tower.ClearGeneratedLevel();
  EXPECT_THROW(tower.PrepareForNewLevel(), std::logic_error);
}

}  // namespace
}  // namespace game
