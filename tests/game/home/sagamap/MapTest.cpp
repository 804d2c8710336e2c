#include <map>
#include <set>

#include "SmallMap.h"
#include "base/Time.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/tween/Animator.h"
#include "engine/ui/Label.h"
#include "game/common/config/Config.h"
#include "game/common/config/MapConfigs.h"
#include "game/common/config/RaceConfigs.h"
#include "game/home/mapchests/ChestRoadManager.h"
#include "game/home/races/RaceModePopupEnd.h"
#include "game/home/races/RaceModeSagaMapManager.h"
#include "game/home/sagamap/SagaMapTaps.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/ballskins/SkinVisual.h"
#include "game/save/CurrencyManager.h"

namespace game {
namespace {
using Ends = std::pair<int, int>;

TEST_F(SmallMap, ShowsOnlyTheLevelsAroundTheHighestOne) {
  for (const auto& [highest, lowest, last] : {std::tuple(0, 0, 10), std::tuple(3, 0, 13), std::tuple(21, 16, 31)}) {
    SCOPED_TRACE(highest);
    Open(highest);
    EXPECT_EQ(Flow().currentSelectedLevel, highest);
    EXPECT_TRUE(view->playButton->IsActive());
    for (int i = 0; i < 6; ++i) Swipe(-600);  // scrolls forward
    EXPECT_EQ(Shown(), Ends(last - 9, last));
    EXPECT_FALSE(view->playButton->IsActive());
    EXPECT_TRUE(view->goToMaxLevelButtonDown->IsActive());
    for (int i = 0; i < 9; ++i) Swipe(600);
    EXPECT_EQ(Shown(), Ends(lowest, lowest + 9));
    for (const Ref<SagaMapLevelObject>& level : view->allLevelObject) {
      EXPECT_EQ(level->isUnlocked, level->levelObjectNumber <= highest);
    }
    view->StartAutoMoveToMaxLevel();
    Run(4);
    EXPECT_LT(Level(highest).currentDistanceFromCamera, 2);
    EXPECT_TRUE(view->playButton->IsActive());
  }
}

TEST_F(SmallMap, AfterAWinTheBallHopsOnAndTheLockOpens) {
  Open(7);
  GameObject& lock = AddObject("Lock");
  PadLockAnimation& opening = Level(8).Object().Add<PadLockAnimation>();
  Level(8).padLockAnimation = opening;
  opening.oldObject = lock.AddChild("Old");
  opening.animationObject = lock.AddChild("New");
  AnimatorStates states;
  states.Add("Closed", [](Animator& it) { return it.Place().ScaleTo(1, 0); });
  states.Add("Open", [](Animator& it) { return it.Place().ScaleTo(2, 0); });
  states.OnTrigger("Unlock", "Open");
  opening.animator = opening.animationObject->Add<Animator>();
  opening.animator->SetStates(states);

  int landings = 0;
  ball->bounceAction.Add([&landings] { ++landings; });
  Return(8);
  Run(0.4);
  EXPECT_EQ(opening.animator->CurrentState(), "Closed");
  while (landings == 0) Run(0.01);
  Run(0.1);
  EXPECT_EQ(landings, 1);
  const Vec3 off = ball->Place().Position() - Level(8).Place().Position() - ball->movementOffset;
  EXPECT_LT(off.Length(), 0.01f);
  Run(1);
  EXPECT_EQ(opening.animator->CurrentState(), "Open");
  EXPECT_EQ(Flow().currentSelectedLevel, 8);
  Run(8);
  EXPECT_EQ(landings, 1 + 9000 / 800);  // a single bounce continues
}

TEST_F(SmallMap, OnlyThePlayersFirstChestNeedsNoVideo) {
  Open(8);
  AddObject("Skins").Add<SkinDatabase>().loadAssets = [] {
    SkinDatabase::Assets all;
    all.push_back(std::make_unique<SkinData>());
    all.back()->m_ID = 1;
    all.back()->m_SkinType = ESkinType::TROPHYROAD;
    return all;
  };
  const struct {
    int newest, opened, chest;
    bool isFree;
  } cases[] = {{8, 0, 9, true},    {8, 0, 14, false},  {10, 0, 9, true},
               {10, 0, 14, false}, {10, 9, 14, false}, {14, 0, 14, true}};
  for (const auto& [newest, opened, chest, isFree] : cases) {
    Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, newest);
    Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_OPENNED_CHEST, opened);
    EXPECT_EQ(ChestRoadManager::IsFree(chest), isFree) << newest << " " << opened << " " << chest;
  }
}

TEST_F(SmallMap, LevelsAlternateSidesWhenTheyCountDown) {
  countsDown = true;
  Open(3);
  countsDown = false;
  EXPECT_EQ(Shown().first, 7);  // new players see the next levels, too
  for (int level = 0; level < 7; ++level) {
    EXPECT_LT(Level(level).Place().Position().x * Level(level + 1).Place().Position().x, 0) << level;
  }
}

TEST_F(SmallMap, TheBallVisitsEachWonLevel) {
  for (const bool comesFromTower : {false, true}) {
    Open(5);
    view->walksFromLevelToLevel = true;
    std::map<int, Vec3> places;
    for (int level = 6; level <= 9; ++level) places[level] = Level(level).Place().Position() + ball->movementOffset;
    Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 9);
    comesFromTower ? Flow().RemoveTowerScene() : Return(9);
    std::set<int> visited;
    for (int i = 0; i < 230; ++i) {
      Run(0.01);
      for (const auto& [level, place] : places) {
        if ((ball->Place().Position() - place).Length() < 0.1f) visited.insert(level);
      }
    }
    EXPECT_EQ(visited, (std::set{6, 7, 8, 9})) << comesFromTower;
  }
}

TEST_F(SmallMap, TheBallArrivesWhenItsLevelScrollsOutOfSight) {
  Open(5);
  SagaMapLevelObject& last = Level(8);
  const Vec3 place = last.Place().Position();
  ball->MoveAlong({Level(6), Level(7), last});
  last.VisualSetup(18, false, false, false, false);
  last.Place().SetPosition(place + Vec3{0, 0, 10 * spacing});
  Run(2);
  EXPECT_LT((ball->Place().Position() - place - ball->movementOffset).Length(), 0.01f);
}

TEST_F(SmallMap, StopsAtThePlayersLevelAfterASlowFrame) {
  Open(7);
  camera->autoMoveSpeed = 0.4f;
  Return(8);
  while (!camera->autoMove) Run(0.01);
  Loop::RunFrame(0.3);
  Run(3);
  EXPECT_FALSE(camera->autoMove);
  EXPECT_EQ(view->currentLevelObjectInSweetSpot->levelObjectNumber, 8);
}

TEST_F(SmallMap, AutomaticScrollingMayKeepItsSpeedToTheEnd) {
  Open(7);
  camera->autoMoveSmooth = 0;
  const float before = camera->Place().Position().z;
  camera->ActivateAutoMove(nullptr, 1, false);
  Run(0.1);
  EXPECT_NEAR(camera->Place().Position().z - before, 6 * camera->autoMoveSpeed, 0.01f);
}

TEST_F(SmallMap, ComesToRestWhenNoLevelReachesItsSweetSpot) {
  Open(7);
  camera->sweetSpotRange = {0.5f, 1};  // smaller than the camera's height above the ground
  Return(8);
  Run(3);
  EXPECT_FALSE(camera->autoMove);
  EXPECT_EQ(view->currentLevelObjectInSweetSpot->levelObjectNumber, 8);
}

TEST_F(SmallMap, ScrollsBackWhenASlowFrameHasPassedThePlayersLevel) {
  Open(7);
  camera->sweetSpotRange = {1.2f, 1.35f};
  const auto look = [this](float z) {
    const Vec3 place = camera->Place().Position();
    camera->Place().SetPosition({place.x, place.y, Level(7).Place().Position().z + z});
  };
  look(spacing);
  Run(0.02);
  ASSERT_EQ(view->currentLevelObjectInSweetSpot->levelObjectNumber, 8);
  look(-spacing / 2);
  view->StartAutoMoveToMaxLevel();
  Run(3);
  EXPECT_FALSE(camera->autoMove);
  EXPECT_EQ(view->currentLevelObjectInSweetSpot->levelObjectNumber, 7);
}

TEST_F(SmallMap, TheEndOfTheMapMovesWithThePlayer) {
  Open(0);
  Swipe(600);
  Return(20);
  Run(4);
  for (int i = 0; i < 9; ++i) Swipe(600);
  EXPECT_EQ(Shown(), Ends(15, 24));
  EXPECT_GT(camera->Place().Position().z, Level(15).Place().Position().z - 2);
}

TEST_F(SmallMap, StopsAtItsLastLevelsWhenFramesAreSlow) {
  constexpr double slow = 0.05;
  Open(7);
  for (int flick = 0; flick < 5; ++flick) {
    for (int i = 0; i <= 4; ++i) {
      Input::Report(i == 0 ? Input::Touch::Press : Input::Touch::Move, {200, 600 - 120 * static_cast<float>(i)});
      Loop::RunFrame(slow);
    }
    Input::Report(Input::Touch::Release, {200, 120});
    for (int i = 0; i < 30; ++i) Loop::RunFrame(slow);
  }
  EXPECT_EQ(Shown(), Ends(8, 17));
  EXPECT_LT(camera->Place().Position().z, Level(8).Place().Position().z + 1.1f)
      << "the camera has left the range of the last level";
}

TEST_F(SmallMap, ADisabledViewStillKnowsTheHighestLevel) {
  Open(7);
  GameObject& object = AddObject("Another view");
  object.SetActive(false);
  SagaMapView& other = object.Add<SagaMapView>();
  other.SetEnabled(false);
  object.SetActive(true);
  other.UpdateCurrentMax(false);
  EXPECT_EQ(other.CurrentMaxLevel(), 7);
}

TEST_F(SmallMap, ScrollsBackToTheFirstLevelBeforeAnyObjectHasMoved) {
  Open(0);
  camera->viewRange = {-9, 21};
  camera->Place().SetPosition(camera->Place().Position() + Vec3{0, 0, 4});
  Run(0.02);
  ASSERT_GT(view->currentLevelObjectInSweetSpot->levelObjectNumber, 0);
  Return(0);
  Run(3);
  EXPECT_LT(Level(0).currentDistanceFromCamera, 2);
}

TEST_F(SmallMap, StaysAtTheNewLevelWhenItWasAlreadyInView) {
  Open(3);
  camera->sweetSpotRange = {1.2f, 1.35f};
  camera->Place().SetPosition(camera->Place().Position() + Vec3{0, 0, 1});
  Run(0.02);
  ASSERT_EQ(view->currentLevelObjectInSweetSpot->levelObjectNumber, 4);
  view->SelectLastPossibleLevel();
  Run(0.03);
  ASSERT_TRUE(camera->autoMove) << "the map must first move back to the previous level";
  Return(4);
  Run(3);
  EXPECT_EQ(view->currentLevelObjectInSweetSpot->levelObjectNumber, 4);
}

TEST_F(SmallMap, ThePlayButtonMeansTheNewestLevelImmediately) {
  Open(3);
  Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 4);
  Level(4).padLock = AddObject("Lock");
  view->SelectLastPossibleLevel();
  Run(0.1);
  EXPECT_EQ(Flow().currentSelectedLevel, 4);
  EXPECT_TRUE(Level(4).padLock->IsActive()) << "the padlock must stay closed until the map shows this level";
}

TEST_F(SmallMap, TheBackButtonLeadsFromAnOlderLevelToTheNewest) {
  Open(12);
  Swipe(150);
  Press();
  Touch(Input::Touch::Release, 0);
  Level(11).HandleTap();
  Run(2);
  ASSERT_EQ(Flow().currentSelectedLevel, 11);
  for (int i = 0; i < 6; ++i) Swipe(-600);
  while (view->currentLevelObjectInSweetSpot->levelObjectNumber > 12) Swipe(50);
  ASSERT_EQ(view->currentLevelObjectInSweetSpot->levelObjectNumber, 12);
  EXPECT_FALSE(view->playButton->IsActive());
  view->StartAutoMoveToMaxLevel();
  Run(2);
  EXPECT_TRUE(view->playButton->IsActive());
  EXPECT_EQ(ball->targetedLevelObject->levelObjectNumber, 12);
  EXPECT_EQ(Flow().currentSelectedLevel, 12);
}

TEST_F(SmallMap, ScrollingBackEndsWhenTheMapRollsPastTheLevel) {
  Open(12);
  camera->touchDeceleration = 0.95f;
  camera->sweetSpotRange = {1.2f, 1.35f};
  Swipe(-250);
  ASSERT_GT(view->currentLevelObjectInSweetSpot->levelObjectNumber, 12);
  Press();
  Drag(100);
  Touch(Input::Touch::Release, 100);
  while (view->currentLevelObjectInSweetSpot->levelObjectNumber > 12) Run(0.01);
  view->StartAutoMoveToMaxLevel();
  Run(3);
  EXPECT_EQ(view->currentLevelObjectInSweetSpot->levelObjectNumber, 12);
}

TEST_F(SmallMap, PlayDoesNotStartABonusLevelOutOfSight) {
  Open(14);
  while (Shown().first > 10) Swipe(150);
  Press();
  Touch(Input::Touch::Release, 0);
  Level(10).bonusLevelPlatform->Get<SagaMapLevelObjectDumb>()->HandleTap();
  EXPECT_TRUE(view->playButton->IsActive());
  while (view->currentLevelObjectInSweetSpot->levelObjectNumber < 14) Swipe(-60);
  EXPECT_FALSE(view->playButton->IsActive());
  view->StartAutoMoveToMaxLevel();
  EXPECT_TRUE(view->playButton->IsActive());
  EXPECT_EQ(LevelChoice::Selected(), LevelType::NORMAL);
}

TEST_F(SmallMap, ABonusLevelTappedDuringAutomaticScrollingStaysSelected) {
  Open(30);
  view->relativeLevelRange.x = -25;
  Return(30);
  for (int i = 0; i < 9; ++i) Swipe(600);
  ASSERT_LE(Shown().first, 10);
  view->StartAutoMoveToMaxLevel();
  while (Shown().first < 10) Run(0.01);
  Press();
  Touch(Input::Touch::Release, 0);
  Level(10).bonusLevelPlatform->Get<SagaMapLevelObjectDumb>()->HandleTap();
  Run(4);
  EXPECT_EQ(LevelChoice::Selected(), LevelType::ASRM);
  EXPECT_EQ(ball->targetedLevelObject->levelObjectNumber, 10);
}

TEST_F(SmallMap, AnAcceptedBossLevelIsOfferedAgainAfterAnOlderBonusLevel) {
  PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Set(15);
  LevelChoice::AnswerOffer();
  LevelChoice::Choose(LevelType::BOSS);
  Open(15);
  const auto tap = [](SagaMapLevelObject& platform) {
    Press();
    Touch(Input::Touch::Release, 0);
    platform.HandleTap();
  };
  tap(*Level(15).bossLevelPlatform->Get<SagaMapLevelObjectDumb>());
  EXPECT_TRUE(LevelChoice::IsOfferAnswered()) << "the tapped boss level is the accepted one, so it must stay accepted";
  while (Shown().first > 10) Swipe(150);
  tap(*Level(10).bonusLevelPlatform->Get<SagaMapLevelObjectDumb>());
  LevelChoice::Confirm(false);
  EXPECT_EQ(LevelChoice::Type(), LevelType::ASRM);
  LevelChoice::Finish();
  PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Set(15);
  EXPECT_FALSE(LevelChoice::IsOfferAnswered());
}

TEST_F(SmallMap, TheNumberBesideAnAcceptedBossLevelTurnsItDown) {
  PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Set(15);
  LevelChoice::AnswerOffer();
  LevelChoice::Choose(LevelType::BOSS);
  LevelChoice::SetLastTaken(LevelType::BOSS, 0);
  Open(15);
  Press();
  Touch(Input::Touch::Release, 0);
  Level(15).HandleTap();
  EXPECT_EQ(LevelChoice::Type(), LevelType::NORMAL);
  EXPECT_TRUE(LevelChoice::IsOfferAnswered()) << "it must not be offered again at once";
  EXPECT_EQ(LevelChoice::LastTaken(LevelType::BOSS), -1) << "it must wait on the map";
}

TEST_F(SmallMap, PlayDoesNotContinueAnOlderAbandonedBossLevel) {
  LevelChoice::Choose(LevelType::BOSS);  // the first boss level, beside level 15
  for (const int newest : {15, 17}) {
    Open(newest);
    LevelChoice::Confirm(true);
    EXPECT_EQ(LevelChoice::Type(), newest == 15 ? LevelType::BOSS : LevelType::NORMAL);
  }
}

TEST_F(SmallMap, FindsTheNextLevelWhenItHasNoObjectYet) {
  countsDown = true;
  Open(20);
  countsDown = false;
  camera->viewMargin = 3;
  for (int i = 0; i < 3; ++i) Swipe(-600);
  view->SelectLastPossibleLevel();
  Run(0.05);
  Return(21);
  Run(4);
  EXPECT_EQ(ball->targetedLevelObject->levelObjectNumber, 21);
}

TEST_F(SmallMap, TheBallBouncesAgainAfterTheMapWasInactive) {
  Open(12);
  for (int i = 0; i < 6; ++i) Swipe(-600);
  view->Object().SetActive(false);
  Run(2);
  view->Object().SetActive(true);
  view->SelectLastPossibleLevel();
  Run(0.3);
  Return(12);
  Run(6);
  int landings = 0;
  ball->bounceAction.Add([&landings] { ++landings; });
  Run(2.4);
  EXPECT_EQ(landings, 3);
}

TEST_F(SmallMap, TheWorldMapsBallReturnsToItsPlace) {
  GameObject& object = AddObject("Ball of the world");
  object.SetActive(false);
  SagaMapPlayerAvatar& avatar = object.Add<SagaMapPlayerAvatar>();
  avatar.isWorldMap = true;
  avatar.ballVisual = object.AddChild("Visual", {.position = {0, 0.2f, 0}}).Place();
  LogCapture log;
  avatar.EnableAnimation(true);
  EXPECT_EQ(log.text, "") << "the ball of the world map needs no skins, so nothing may be logged";
  Run(0.4);
  EXPECT_NEAR(avatar.ballVisual->LocalPosition().y, 5.2f, 0.1f);
  avatar.EnableAnimation(false);
  EXPECT_EQ(avatar.ballVisual->LocalPosition(), (Vec3{0, 0.2f, 0}));
}

TEST_F(SmallMap, TheBallWearsANewSkinImmediately) {
  Open(12);
  ball->useBallSkins = true;
  view->Object().SetActive(false);
  Preferences::Set(PlayerPrefsKeys::SKIN_SELECTED, 4);
  view->Object().SetActive(true);
  EXPECT_EQ(ball->CurrentSkinID(), 4);
}

TEST_F(SmallMap, ABallGetsItsSkinWhenRequestedWhileInactive) {
  Templates().Add("Skin on the map", [](GameObject& skin) {
    Renderer& body = skin.Add<Renderer>();
    body.SetMaterial(Material::Named("ball"));
    skin.Add<SkinVisual>().visuals = {body};
  });
  AddObject("Skins").Add<SkinDatabase>().loadAssets = [] {
    SkinDatabase::Assets all;
    all.push_back(std::make_unique<SkinData>());
    all.back()->meshSkinData.meshSkinPrefab = Template::Named("Skin on the map");
    return all;
  };
  GameObject& object = AddObject("Another ball");
  object.SetActive(false);
  SagaMapPlayerAvatar& other = object.Add<SagaMapPlayerAvatar>();
  other.useBallSkins = true;
  other.ballVisual = other.ballParent = object.AddChild("Visual").Place();
  other.UpdateSkin();
  EXPECT_TRUE(other.ballParent->Children().empty());
  other.SetEnabled(false);  // a disabled ball has its skin, too
  object.SetActive(true);
  ASSERT_EQ(other.ballParent->Children().size(), 1);
  EXPECT_TRUE(object.FindBelow<Renderer>()->SharedMaterial()) << "without ballMat, the ball must keep its own material";
}

TEST_F(SmallMap, ARaceIsShownImmediatelyAndContinuesWhenTheMapHasSettled) {
  Open(20);
  RaceModeSagaMapManager& race = AddObject("Race").Add<RaceModeSagaMapManager>();
  race.raceButton = race.Object().AddChild("Offer");
  Run(0.1);
  EXPECT_TRUE(race.raceButton->IsActive());
  Flow().sagaMapHided.Raise();
  const int seconds = Race::Begin(20, {}).racers[0].levelTimeRemaining;  // during the level
  Flow().OnSagaMapActiveChanged.Raise(true);
  EXPECT_FALSE(race.raceButton->IsActive());
  Run(1.1);
  EXPECT_EQ(race.race.racers[0].levelTimeRemaining, seconds);
  Flow().sagaMapShowed.Raise();
  Run(1.1);
  EXPECT_EQ(race.race.racers[0].levelTimeRemaining, seconds - 1);
}

TEST_F(SmallMap, ARaceThatRunsOutOfTimeEndsOnTheMapAndPaysOnce) {
  const Date start = Date::Parse("2026-03-01 10:00");
  Date::Pretend(start);
  Open(20);
  Race::Begin(20, {}).WinLevel();
  RaceModeSagaMapManager& race = AddObject("Race").Add<RaceModeSagaMapManager>();
  GameObject& result = AddObject("Result");
  result.SetActive(false);
  RaceModePopupEnd& end = result.Add<RaceModePopupEnd>();
  end.consolation = AddObject("Text").Add<Label>();
  race.endPopupNoPodium = end;
  Date::Pretend(start.AddSeconds(600));
  Run(1.5);
  EXPECT_TRUE(Race::IsInProgress());
  Date::Pretend(start.AddSeconds(601));
  Run(1.1);
  EXPECT_FALSE(Race::IsInProgress());
  ASSERT_TRUE(result.IsActive());
  EXPECT_EQ(end.consolation->Text(), LocalizationManager::GetString("RACE_TIME_UP"));

  const int before = CurrencyManager::GetCurrency();
  end.ContinueClicked();
  Run(5);
  EXPECT_FALSE(result.IsActive());
  EXPECT_EQ(CurrencyManager::GetCurrency(), before + RaceRules::Get().coinReward);
}

TEST_F(SmallMap, TheRaceObjectIsHiddenWhileRacesAreDisabled) {
  const ConfigOverride<KWZRaceModeRemoteConfig> off{{.RaceMode = false}};
  Open(20);
  GameObject& place = AddObject("Race");
  place.Add<RaceModeSagaMapManager>();
  Run(0.1);
  EXPECT_FALSE(place.IsActive());
}

// The ball's level object stands for the newest level by then.
TEST_F(SmallMap, TheBallArrivesAfterTenLevelsAtOnce) {
  Open(13);
  view->autoSelectBonusLevelOnUnlock = false;
  Return(23);
  Run(8);
  EXPECT_LT((ball->Place().Position() - Level(23).Place().Position() - ball->movementOffset).Length(), 0.01f);
}

TEST_F(SmallMap, ASubscriberOfTheLandingMaySendTheBallOn) {
  Open(7);
  int landings = 0;
  ball->bounceAction.Add([&] {
    if (++landings == 1) ball->MoveToNewSelected(Level(8));
  });
  while (landings == 0) Run(0.01);
  Run(3);
  EXPECT_EQ(landings, 4);  // still one bounce in 0.8 s
}

TEST_F(SmallMap, ABallSentOffBeforeItsFirstFrameHasOneBounceAnimation) {
  Open(7);
  GameObject& object = AddObject("Another ball");
  object.SetActive(false);
  SagaMapPlayerAvatar& other = object.Add<SagaMapPlayerAvatar>();
  other.ballVisual = object.AddChild("Visual").Place();
  object.SetActive(true);
  other.MoveToNewSelected(Level(8));
  int landings = 0;
  other.bounceAction.Add([&landings] { ++landings; });
  for (int i = 0; i < 3; ++i) {
    Run(1);
    other.BallAnimation();  // already bounces
  }
  EXPECT_EQ(landings, 3);
  Run(0.2);
  EXPECT_NEAR(other.ballVisual->LocalPosition().y, 0, 0.01f);
}

// ---- touches ----

TEST_F(SmallMap, ScrollingStartsAtThirtyPixels) {
  Open(10);
  const auto moves = [this](float pixels) {
    const float before = camera->Place().Position().z;
    Press();
    Drag(pixels);
    Touch(Input::Touch::Release, pixels);
    return camera->Place().Position().z != before;
  };
  EXPECT_FALSE(moves(29));
  EXPECT_FALSE(SagaMapTouchManager::Instance()->touchMoved);
  EXPECT_TRUE(moves(-60));
  EXPECT_TRUE(SagaMapTouchManager::Instance()->touchMoved);
}

TEST_F(SmallMap, KeepsScrollingAfterAFlickUntilTheNextTouch) {
  Open(10);
  const auto rolls = [this] {
    const float before = camera->Place().Position().z;
    Run(0.2);
    return std::abs(camera->Place().Position().z - before) > 0.1f;
  };
  Press();
  Drag(-100);
  Touch(Input::Touch::Move, -100);  // the finger rests for a frame
  Touch(Input::Touch::Release, -100);
  EXPECT_TRUE(rolls());
  Press();
  EXPECT_FALSE(rolls());
}

TEST_F(SmallMap, ATouchStopsTheMapWhenTouchesWereDisabledAtFirst) {
  GameObject &map = AddObject("Map"), &finger = map.AddChild("Finger");
  finger.SetActive(false);
  finger.Add<SagaMapTouchManager>();
  const SagaMapCameraController& view = map.Add<SagaMapCameraController>();
  Run(0.1);
  finger.SetActive(true);
  Press();
  Drag(-100);
  Touch(Input::Touch::Release, -100);
  Press();
  const float z = view.Place().Position().z;
  EXPECT_GT(z, 0);
  Run(0.2);
  EXPECT_EQ(view.Place().Position().z, z);
}

TEST_F(SmallMap, ShakesWithFastBouncesAndReturnsToItsHeight) {
  Open(10);
  camera->bounceShake = {0, 1, 0};
  const float height = camera->Place().Position().y;
  for (int bounce = 0; bounce < 2; ++bounce) {
    camera->DoBounceScreenShake();
    Run(0.05);
    EXPECT_NE(camera->Place().Position().y, height);
  }
  Press();
  EXPECT_FLOAT_EQ(camera->Place().Position().y, height);
}

TEST_F(SmallMap, ATapThatStopsTheScrollingMapSelectsNoLevel) {
  Open(10);
  view->Object().Add<SagaMapTaps>().reach = 1000;  // any touch is in reach of a level
  camera->Object().AddChild("Eye", {.position = {0, 20, -20}, .rotation = Rotation::Euler(45, 0, 0)}).Add<Camera>();
  const auto chooses = [] {
    Flow().currentSelectedLevel = -1;
    Press();
    Touch(Input::Touch::Release, 0);
    return Flow().currentSelectedLevel != -1;
  };
  Press();
  Drag(100);
  Touch(Input::Touch::Release, 100);
  EXPECT_FALSE(chooses());
  EXPECT_TRUE(chooses());
}

TEST_F(SmallMap, AQuickFlickSelectsNoLevel) {
  Open(10);
  view->Object().Add<SagaMapTaps>().reach = 1000;  // any touch is in reach of a level
  camera->Object().AddChild("Eye", {.position = {0, 20, -20}, .rotation = Rotation::Euler(45, 0, 0)}).Add<Camera>();
  for (const bool isFlick : {true, false}) {
    Flow().currentSelectedLevel = -1;
    Press();
    Touch(Input::Touch::Release, isFlick ? 100 : 20);  // in the next frame
    EXPECT_EQ(Flow().currentSelectedLevel == -1, isFlick);
  }
}

TEST_F(SmallMap, ATapSelectsTheLevelWhereTheTouchBegan) {
  Open(12);
  view->Object().Add<SagaMapTaps>().reach = 0.7f;
  Camera& eye =
      camera->Object().AddChild("Eye", {.position = {0, 20, -20}, .rotation = Rotation::Euler(45, 0, 0)}).Add<Camera>();
  Swipe(150);
  const Vec3 level = eye.ToScreen(Level(11).Place().Position());
  for (const bool standsForAnother : {true, false}) {  // when the finger is released
    Input::Report(Input::Touch::Press, {level.x - 25, level.y});
    Run(0.01);
    if (standsForAnother) Level(11).VisualSetup(5, true, false, false, false);
    Input::Report(Input::Touch::Release, {level.x - 50, level.y});
    Run(0.01);
    EXPECT_EQ(Flow().currentSelectedLevel, standsForAnother ? 12 : 11);
    if (standsForAnother) Level(5).VisualSetup(11, true, false, false, false);
  }
}

TEST_F(SmallMap, DoesNotKeepScrollingAfterALevel) {
  Open(3);
  Press();
  Drag(-60);
  Touch(Input::Touch::Release, -60);
  view->Object().SetActive(false);  // the player has pressed PLAY at once
  Run(1);
  view->Object().SetActive(true);
  const float z = camera->Place().Position().z;
  Run(1);
  EXPECT_FLOAT_EQ(camera->Place().Position().z, z);
}

TEST_F(SmallMap, RestsWhenTheConfiguredSpeedLimitsAreSwapped) {
  const ConfigOverride scroll(
      SagaMapScrollConfig{.isEnabled = true, .touchDeceleration = 1.2f, .moveVelocityClamp = {1.3f, -1.3f}});
  Open(10);
  const float before = camera->Place().Position().z;
  Run(1);
  EXPECT_EQ(camera->Place().Position().z, before);
  Swipe(-40);
  EXPECT_GT(camera->Place().Position().z, before);
}

TEST_F(SmallMap, StopsWhenTheTouchIsCancelled) {
  Open(10);
  Press();
  Drag(-100);
  Touch(Input::Touch::Cancel, -100);
  Run(1);
  const float after = camera->Place().Position().z;
  Run(1);
  EXPECT_EQ(camera->Place().Position().z, after);
}

TEST_F(SmallMap, StopsWhenTouchesAreDisabledDuringADrag) {
  Open(10);
  Press();
  Drag(-100);
  GameObject& finger = SagaMapTouchManager::Instance()->Object();
  finger.SetActive(false);
  Touch(Input::Touch::Release, -100);
  finger.SetActive(true);
  Run(1);
  const float after = camera->Place().Position().z;
  Run(1);
  EXPECT_EQ(camera->Place().Position().z, after);
}

TEST_F(SmallMap, ATapSelectsOnlyUnlockedLevels) {
  Open(12);
  for (int i = 0; i < 2; ++i) Swipe(150);
  const auto tap = [](SagaMapLevelObject& level) {
    Press();
    Touch(Input::Touch::Release, 0);
    level.HandleTap();
  };
  tap(Level(13));
  EXPECT_EQ(Flow().currentSelectedLevel, 12) << "a locked level must not be selected";
  tap(Level(11));
  EXPECT_EQ(Flow().currentSelectedLevel, 11);
  EXPECT_EQ(ball->targetedLevelObject, Ref<SagaMapLevelObject>(Level(11)));

  // The first bonus level is beside level 11, the eleventh on the path.
  SagaMapLevelObjectDumb& bonus = *Level(10).bonusLevelPlatform->Get<SagaMapLevelObjectDumb>();
  ASSERT_TRUE(bonus.Object().IsActive());
  tap(bonus);
  LevelChoice::Confirm(false);
  EXPECT_EQ(LevelChoice::Type(), LevelType::ASRM);
  EXPECT_EQ(LevelChoice::Number(LevelType::ASRM), 0);
  LevelChoice::Choose(LevelType::NORMAL);

  Swipe(-100);
  Level(12).HandleTap();
  EXPECT_EQ(Flow().currentSelectedLevel, 10) << "a drag must not select a level";
}

}  // namespace
}  // namespace game
