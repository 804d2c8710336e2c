/*
 * Tests map levels, their chests and the clouds. The level tests open a small map, alter one level
 * object and set it up again with VisualSetup, which reads the stored chest progress. The chest
 * opening and the clouds are tested on single objects, by letting time pass and comparing their
 * poses and positions.
 */
#include "engine/platform/Preferences.h"
#include "game/home/mapchests/SagaMapLevelObjectChestAnimation.h"
#include "spare/home/SagaMapChestOpenningTween.h"
#include "spare/home/SagaMapCloudMover.h"
#include "spare/home/SagaMapLevelObjectChest.h"
#include "spare/home/SagaMapLevelObjectMaterialChanger.h"
#include "tests/game/home/sagamap/SmallMap.h"

namespace game {
namespace {
using Keys = PlayerPrefsKeys;

TEST_F(SmallMap, ALevelWorksWithMissingParts) {
  Open(7);
  SagaMapLevelObject& level = Level(8);
  level.padLockAnimation = level.Object().Add<PadLockAnimation>();
  level.topChanger = level.Object().Add<SagaMapLevelObjectMaterialChanger>();
  SagaMapLevelObjectChestAnimation& chest = level.Object().Add<SagaMapLevelObjectChestAnimation>();
  chest.chestPlatform = level.Object().AddChild("Chest");  // without a lid
  level.sagaMapLevelObjectChest = chest;
  // Two empty references, which the level must skip like the other parts that are not set.
  level.vortelPlatforms.resize(2);
  // Created after the level is assembled, so it records just the setup and the return. Missing
  // parts must not even cause a log message.
  LogCapture log;
  level.VisualSetup(8, false, false, false, false);
  EXPECT_NO_THROW(Return(8));
  Run(1);
  EXPECT_EQ(log.text, "");
  EXPECT_TRUE(level.isUnlocked);
  EXPECT_FALSE(level.IsChestShown());
}

TEST_F(SmallMap, ChestsShowWhetherTheyWereOpened) {
  Open(9);
  GameObject& place = Level(9).Object().AddChild("Chest");
  SagaMapLevelObjectChest& chest = place.Add<SagaMapLevelObjectChest>();
  chest.chestPlatform = place;
  chest.chestOpenAnim = place.AddChild("Opening");
  chest.chestOpenAnim->SetActive(false);
  chest.chestOpenAnim->Add<SagaMapChestOpenningTween>();
  chest.chestClosed = place.AddChild("Closed");
  chest.chestOpened = place.AddChild("Opened");
  Level(9).sagaMapLevelObjectChest = chest;
  // With 4 as the highest opened chest, the chest of level 9 is closed and about to open. With 9
  // it is open, unless it was declined: then it looks closed but must not open again.
  const std::tuple<int, int, bool> players[] = {
      {4, -1, false}, {9, -1, true}, {9, 9, false}};  // highest opened chest, declined chest
  for (const auto& [opened, declined, isOpen] : players) {
    Preferences::Set(Keys::VORTEL_CURRENT_MAX_OPENNED_CHEST, opened);
    Preferences::Set("SagaMapDeclinedChest", declined);
    Level(9).VisualSetup(9, true, true, false, false);
    EXPECT_EQ(chest.chestOpened->IsActive(), isOpen) << opened << " " << declined;
    EXPECT_EQ(Level(9).IsAboutToOpen(), opened < 9);
  }
  Level(9).VisualSetup(10, false, false, false, false);
  EXPECT_FALSE(place.IsActive()) << "the place must be hidden when its object shows another level";
}

TEST_F(KitTest, AChestOpensAndReturnsToItsOriginalPose) {
  GameObject& object = AddObject("Chest");
  // Activation starts the animation, so the object stays inactive until the lid, the rays and the
  // time factor are set.
  object.SetActive(false);
  SagaMapChestOpenningTween& opening = object.Add<SagaMapChestOpenningTween>();
  opening.hinge = object.AddChild("Lid").Place();
  opening.Rays1 = object.AddChild("Rays", {.rotation = Rotation::Euler(0, 0, 70)}).Place();
  opening.timeFactor = 0.1f;
  int completed = 0;
  opening.onOpenAnimCompleted.Add([&completed] { ++completed; });
  object.SetActive(true);
  Run(0.3);
  object.SetActive(false);  // restarts from its original position
  object.SetActive(true);
  Run(1);
  // The time counts from the second activation: unfinished after 1 second, finished after 2. The
  // interrupted first run must not be reported, so the count ends at 1.
  EXPECT_EQ(completed, 0) << "the animation must first jump twice";
  Run(1);
  EXPECT_EQ(completed, 1);
  // A negative value means that the lid has turned by more than 90 degrees.
  EXPECT_LT(opening.hinge->Up().y, 0);
  EXPECT_LT((object.Place().Scale() - Vec3{1, 1, 1}).Length() + object.Place().Position().Length(), 0.01f);
  Run(10);
  // The rays start at 70 degrees, where this value is about 0.34, and must come to rest upright,
  // where it is 1.
  EXPECT_NEAR(opening.Rays1->Up().y, 1, 0.001f);
}

TEST_F(KitTest, CloudsReappearOnTheOtherSide) {
  SagaMapCloudMover& cloud = AddObject("Cloud").Add<SagaMapCloudMover>();
  cloud.moveSpeed = 2;
  cloud.moveRange = {-1, 1};
  Run(0.4);
  // 0.4 seconds at speed 2 give 0.8. Another 0.2 seconds would give 1.2, beyond the limit of 1, so
  // the cloud must continue from the negative side.
  EXPECT_NEAR(cloud.Place().Position().x, 0.8f, 0.05f);
  Run(0.2);
  EXPECT_LT(cloud.Place().Position().x, 0);
}

}  // namespace
}  // namespace game
