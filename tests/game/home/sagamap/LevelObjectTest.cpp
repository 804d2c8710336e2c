#include "SmallMap.h"
#include "engine/platform/Preferences.h"
#include "engine/ui/Label.h"
#include "game/common/config/Config.h"
#include "game/common/config/MapConfigs.h"
#include "game/home/mapchests/SagaMapLevelObjectChestAnimation.h"

namespace game {
namespace {

TEST_F(SmallMap, SceneryChangesAtEveryFourthLevel) {
  for (const bool isRework : {false, true}) {
    const ConfigOverride rework(SagaMapReworkConfig{.IsEnabled = isRework});
    Open(0);
    SagaMapLevelObject& level = Level(0);
    GameObject& parent = level.Object().AddChild("Sights");
    for (const char* name : {"mill", "tower", "tree"}) {
      parent.AddChild(name, {.position = {1, 0, 0}}).SetActive(false);
    }
    GameObject& own = level.Object().AddChild("own");
    own.SetActive(false);
    level.visualParent = parent.Place();
    level.autoVisualItem = true;
    level.manualVisualItemIDPerLevel = {{.levelNumber = 8, .itemObjectRef = own, .itemRelativePosition = {0, 2, 0}}};
    const auto seen = [&] {
      std::string names = own.IsActive() ? "own " : "";
      for (Transform* sight : parent.Place().Children()) {
        if (sight->Object().IsActive()) names += sight->Object().Name() + " ";
      }
      return names;
    };
    std::string all;
    for (int number = 0; number < 16; ++number) {
      level.VisualSetup(number, true, false, false, false);
      if (!seen().empty()) all += std::to_string(number) + " " + seen();
    }
    EXPECT_EQ(all, "3 tower 7 own 11 mill 15 tower ") << isRework;
    EXPECT_EQ(own.Place().LocalPosition().y, 2);
  }
}

// The scenery must not overlap the chest, and the chest must not lie below the ground.
TEST_F(SmallMap, AChestReplacesTheSceneryAtALevelWithOnePlaceBesideIt) {
  class Chest : public BaseSagaMapLevelObjectChest {
    void ActivateClosedChest() override {}
    void ActivateOpenedChest() override {}
  };
  const ConfigOverride older(SagaMapReworkConfig{.IsEnabled = false});
  Open(20);
  SagaMapLevelObject& level = Level(20);  // on the right
  GameObject& sight = level.Object().AddChild("Sights").AddChild("mill", {.position = {1, 0, 0}});
  sight.SetActive(false);
  level.visualParent = sight.Place().Parent();
  level.autoVisualItem = true;
  for (const bool hasOnePlace : {true, false}) {
    Chest& chest = level.Object().Add<Chest>();
    chest.chestPlatform = level.Object().AddChild("Chest");
    level.sagaMapLevelObjectChest = chest;
    level.hasOnePlaceBeside = hasOnePlace;
    level.VisualSetup(19, true, true, false, false);
    EXPECT_TRUE(level.IsChestShown());
    EXPECT_EQ(sight.IsActive(), !hasOnePlace);
    EXPECT_EQ(chest.chestPlatform->Place().LocalPosition().y, hasOnePlace ? 0 : -2.5f);
  }
}

TEST_F(SmallMap, SceneryInASinglePlaceStandsTowardTheMiddle) {
  Open(20);
  SagaMapLevelObject& level = Level(20);  // on the right
  GameObject& sight = level.Object().AddChild("Sights").AddChild("mill", {.position = {1, 0, 0}});
  level.visualParent = sight.Place().Parent();
  level.autoVisualItem = level.hasOnePlaceBeside = true;
  level.VisualSetup(15, true, false, false, false);
  EXPECT_TRUE(sight.IsActive());
  EXPECT_EQ(sight.Place().LocalPosition().x, -1);
}

TEST_F(SmallMap, AnUnlockedBonusLevelIsSelectedUnlessARaceIsRunning) {
  for (const auto& [isRacing, choosesItself] :
       {std::pair(true, true), std::pair(false, false), std::pair(false, true)}) {
    Open(9);
    Preferences::Set(PlayerPrefsKeys::RACE_IN_PROGRESS, isRacing ? 1 : 0);
    view->autoSelectBonusLevelOnUnlock = choosesItself;
    Return(10);
    Run(3);
    const bool isChosen = !isRacing && choosesItself;
    EXPECT_EQ(LevelChoice::Selected(), isChosen ? LevelType::ASRM : LevelType::NORMAL) << isRacing << choosesItself;
    EXPECT_EQ(ball->targetedLevelObject == Ref<SagaMapLevelObject>(Level(10)), !isChosen);
    EXPECT_TRUE(view->playButton->IsActive());
  }
}

TEST_F(SmallMap, AnAutomaticallySelectedExtraLevelIsPlayableAfterSeveralWins) {
  for (const auto& [before, extra, newest] : {std::tuple(9, 10, 12), std::tuple(14, 15, 17), std::tuple(8, 10, 21)}) {
    SCOPED_TRACE(newest);
    Open(before);
    Return(newest);
    Run(4);
    EXPECT_NE(LevelChoice::Selected(), LevelType::NORMAL);
    EXPECT_EQ(Flow().currentSelectedLevel, extra);
    EXPECT_EQ(ball->targetedLevelObject->levelObjectNumber, extra);
    EXPECT_LT(Level(extra).currentDistanceFromCamera, 2);
    EXPECT_TRUE(view->playButton->IsActive());
  }
}

TEST_F(SmallMap, ALevelWithAnIncompleteBonusPlatformCanBePlayed) {
  Open(10);
  Level(10).bonusLevelPlatform->Get<SagaMapLevelObjectDumb>()->Destroy();
  ball->targetedLevelObject = nullptr;
  view->SelectLastPossibleLevel();
  Run(0.1);
  EXPECT_EQ(ball->targetedLevelObject, Ref<SagaMapLevelObject>(Level(10)));
}

TEST_F(SmallMap, ALevelNumberOnTheGroundStaysFlatWhenTheBallLands) {
  Open(10);
  Label& number = Level(10).Object().AddChild("Number").Add<Label>();
  number.Place().SetLocalRotation(Rotation::Euler(90, 0, 0));
  Level(10).levelNumberText = number;
  const Vec3 faces = number.Place().Forward(), reads = number.Place().Right();
  float lifted = 0, turned = 0;
  for (int i = 0; i < 50; ++i) {
    if (i == 0 || i == 3) Level(10).BounceShake();
    Run(0.01);
    lifted = std::max(lifted, (number.Place().Forward() - faces).Length());
    turned = std::max(turned, (number.Place().Right() - reads).Length());
  }
  EXPECT_LT(lifted, 0.001f);
  EXPECT_GT(turned, 0.01f);
  EXPECT_LT((number.Place().Right() - reads).Length(), 0.001f);
}

TEST_F(SmallMap, TheViewShakesOnlyWhileTheMapRests) {
  Open(10);
  camera->bounceShake = {0, 0.5f, 0};
  const auto shakes = [this] {
    camera->DoBounceScreenShake();
    const float before = camera->Place().Position().y;
    float most = 0;
    for (int i = 0; i < 30; ++i) {
      Run(0.01);
      most = std::max(most, std::abs(camera->Place().Position().y - before));
    }
    EXPECT_NEAR(camera->Place().Position().y, before, 1e-4f);
    return most > 0.1f;
  };
  EXPECT_TRUE(shakes());
  Press();
  EXPECT_FALSE(shakes()) << "the view must not shake while a finger is down";
  Touch(Input::Touch::Release, 0);
  EXPECT_TRUE(shakes());
}

TEST_F(SmallMap, TheWorldMayMoveInsteadOfTheCamera) {
  Open(10);
  GameObject& world = AddObject("World");
  for (const Ref<SagaMapLevelObject>& level : view->allLevelObject) {
    level->Place().SetParent(world.Place(), Transform::Keep::World);
  }
  const Vec3 place = camera->Place().Position();
  camera->Object().Destroy();
  GameObject& rig = AddObject("Rig");
  rig.SetActive(false);
  rig.Place().SetPosition(place);
  SagaMapCameraController& fixed = rig.Add<SagaMapCameraController>();
  fixed.useCustomTarget = true;
  fixed.customTarget = world.Place();
  fixed.sweetSpotRange = {1.2f, 1.35f};
  fixed.sagaMapView = view;
  view->cameraController = fixed;
  rig.SetActive(true);
  Run(0.1);
  for (const auto& [pixels, first] : {std::pair(-600, 11), std::pair(600, 5)}) {
    for (int i = 0; i < 9; ++i) Swipe(static_cast<float>(pixels));
    EXPECT_EQ(Shown().first, first);
    EXPECT_NE(view->currentLevelObjectInSweetSpot->levelObjectNumber, 10);
    view->StartAutoMoveToMaxLevel();
    Run(4);
    EXPECT_EQ(view->currentLevelObjectInSweetSpot->levelObjectNumber, 10);
  }
  EXPECT_EQ(fixed.Place().Position(), place);
}

}  // namespace
}  // namespace game
