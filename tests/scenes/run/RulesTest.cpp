// The rules of a run: test towers under the real ball, and the points for falling through them.
#include <gmock/gmock.h>

#include <map>

#include "Level.h"
#include "base/Text.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Clock.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Template.h"
#include "engine/tween/Animator.h"
#include "engine/ui/Button.h"
#include "game/common/config/LevelConfigs.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/config/TowerConfigs.h"
#include "game/common/helpers/GamePause.h"
#include "game/parts/islanddata/Economy.h"
#include "game/run/ball/PlatformProgressTracker.h"
#include "game/run/ball/PlayerPowerUpSystem.h"
#include "game/run/ball/PlayerRunFlow.h"
#include "game/run/ball/PlayerRunTracking.h"
#include "game/run/ballskins/SkinAchievementManager.h"
#include "game/run/boosters/MegaFeverBoostManager.h"
#include "game/run/boosters/MegaFeverBoosterButtonUI.h"
#include "game/run/chestroom/ChestRoomABManager.h"
#include "game/run/chestroom/ChestRoomKeysManager.h"
#include "game/run/chestroom/KeyCollectable.h"
#include "game/run/finish/ScoreStreak.h"
#include "game/run/lettersandwords/LetterCollectionController.h"
#include "game/run/lettersandwords/LetterCollectionManager.h"
#include "game/run/lives/LifeSystemManager.h"
#include "game/run/missions/LevelEndPlatform.h"
#include "game/run/missions/SingularMissionsManager.h"
#include "game/run/obstacles/GroupBreakTrigger.h"
#include "game/run/pickups/CollectibleBase.h"
#include "game/run/pickups/PickUpPlace.h"
#include "game/run/tower/LevelManager.h"
#include "game/run/tower/RingDebris.h"
#include "game/save/CurrencyManager.h"
#include "scenes/run/Segments.h"
#include "sdk/facade/MorvikTevlaBehaviour.h"

namespace game {
namespace {
using testing::ElementsAre;
using testing::ElementsAreArray;

// A tower is described by a text with a letter for each ring, from top to bottom. The letter is the part below the
// ball:
//   .  a gap      #  safe      x  deadly      F  the finish      X  deadly, and the border of two pieces
//   s  a gap with a shield     f  with a fever     b  with a boost     m  a magnet
class RulesTest : public LevelTest {
 protected:
  ~RulesTest() override { Base::SetCurrentLevel(0); }

  void Build(int level, std::string_view rings) {
    Run(0.1);
    GameManager::Instance()->OnPlayClicked();
    Base& tower = *Base::Instance();
    tower.ClearLevel();
    tower.platforms.clear();
    tower.startPlatform->SetActive(false);
    Base::SetCurrentLevel(level);
    float height = 0;
    for (const char kind : rings) {
      tower.platforms.push_back(AddRing(tower, kind, height));
      height -= 15;
    }
    Ball().scoreInRow = level + 1;  // as after a bounce
    Ball().currentPlatform = nullptr;
    mc::SetScore(0);
    PutBallAt({0, 10, -8.6f});
  }

  static GameObject& AddRing(Base& tower, char kind, float height) {
    GameObject& ring = tower.Object().AddChild("Ring", {.position = {0, height, 0}});
    ring.Add<GamePlatformView>();
    scenes::AddSegment(ring, scenes::Piece::Safe, 180, 180);
    if (kind == '#') scenes::AddSegment(ring, scenes::Piece::Safe, 45, 90);
    if (kind == 'x') scenes::AddSegment(ring, scenes::Piece::Fail, 45, 90);
    if (kind == 'X') {
      for (const float from : {45.0f, 90.0f}) scenes::AddSegment(ring, scenes::Piece::Fail, from, 45);
    }
    if (kind == 'F') scenes::AddSegment(ring, scenes::Piece::Finish, 45, 90);
    if (kind == 'm') {
      scenes::AddSegment(ring, scenes::Piece::Safe, 45, 90);
      ring.Place().Children().back()->FindBelow<Collider>()->Object().SetTag(tags::Magnet);
    }
    const char* tag = kind == 's' ? tags::Shield : kind == 'f' ? tags::Fever : kind == 'b' ? tags::Boost : nullptr;
    if (tag) {
      GameObject& item = tower.Object().AddChild("Item", {.position = {0, height + 2, -8.6f}});
      item.SetTag(tag);
      SphereCollider& volume = item.Add<SphereCollider>();
      volume.SetRadius(1);
      volume.SetTrigger(true);
    }
    return ring;
  }

  // Describes what is visible at each bounce and at the end.
  std::vector<std::string> Fall(int moments) {
    std::vector<std::string> seen;
    bool rose = false;
    for (double time = 0; time < 8 && static_cast<int>(seen.size()) < moments; time += frame) {
      Loop::RunFrame(frame);
      const bool rises = Ball().m_rigidbody().Velocity().y > 0;
      const bool ended = Phase() != GamePhase::GAME;
      if ((rises && !rose) || ended) {
        seen.push_back(Format("{}{} ring {} score {} combo {}", ended ? NameOf(Phase()) : "bounce",
                              Ball().IsInAnyBoost() ? " fever" : "", Ball().currentPlatformId, mc::Score(),
                              Ball().scoreInRow));
      }
      if (ended) break;
      rose = rises;
    }
    return seen;
  }
};

struct Case {
  const char* what;
  int level;  // from 0; the points for a ring grow by one with each level
  const char* rings;
  std::vector<std::string> seen;
};
void PrintTo(const Case& one, std::ostream* out) { *out << one.what; }

class FallTest : public RulesTest, public testing::WithParamInterface<Case> {};

TEST_P(FallTest, EachFallHasTheExpectedScoreAndCombo) {
  const Case& one = GetParam();
  Build(one.level, one.rings);
  EXPECT_THAT(Fall(static_cast<int>(one.seen.size())), ElementsAreArray(one.seen));
}

const Case cases[] = {
    {"a bounce is worth nothing", 0, "#F", {"bounce ring 0 score 0 combo 1", "bounce ring 0 score 0 combo 1"}},
    {"each ring in a row is worth one more", 0, "..#F", {"bounce ring 2 score 3 combo 1"}},
    {"the third charges the ball, which breaks the next",
     0,
     "...##F",
     {"bounce ring 4 score 10 combo 1", "bounce ring 4 score 10 combo 1"}},
    {"later levels are worth more", 4, "...##F", {"bounce ring 4 score 50 combo 5", "bounce ring 4 score 50 combo 5"}},
    {"a charged ball survives danger once",
     0,
     "...xxF",
     {"bounce ring 4 score 7 combo 1", "FAILURE ring 4 score 7 combo 1"}},
    {"two rings do not charge it", 9, "..xF", {"FAILURE ring 2 score 30 combo 10"}},
    {"the finish", 0, ".....F", {"SUCCESS fever ring 5 score 15 combo 0"}},
    {"a shield takes one hit", 0, "sxxF", {"bounce ring 2 score 4 combo 3", "FAILURE ring 2 score 4 combo 1"}},
    {"a fever breaks danger, but not safe rings",
     0,
     "fxxx#F",
     {"bounce fever ring 2 score 4 combo 3", "bounce fever ring 3 score 8 combo 4",
      "bounce fever ring 4 score 13 combo 5", "bounce fever ring 4 score 13 combo 1"}},
    {"a boost breaks five rings, and the landing one more",
     0,
     "bx#x####F",
     {"bounce ring 6 score 26 combo 1", "bounce ring 6 score 26 combo 1"}},
    {"a second boost adds its rings", 0, "b.b########F", {"bounce ring 11 score 76 combo 1"}},
    {"a charged ball bounces on the last ring", 0, "...#", {"bounce ring 3 score 6 combo 1"}},
    {"no power breaks the finish", 0, "b##F", {"SUCCESS fever ring 3 score 9 combo 0"}},
};
INSTANTIATE_TEST_SUITE_P(Run, FallTest, testing::ValuesIn(cases));

TEST_F(RulesTest, AChargedBallSurvivesDangerInALongFrame) {
  Build(0, "...xxF");
  for (double time = 0; time < 8 && Phase() == GamePhase::GAME; time += 0.32) Loop::RunFrame(0.32);
  EXPECT_EQ(Ball().currentPlatformId, 4);
  EXPECT_EQ(mc::Score(), 7);
}

TEST_F(RulesTest, AChargedBallBreaksItsLandingRingCloseBelowAnother) {
  constexpr double longFrame = 1.0 / 30;
  for (const float from : {8.0f, 9.0f, 10.0f, 11.0f, 12.0f}) {
    Scenes::Load("MainScene");
    Build(0, "....#F");
    Base::Instance()->platforms[4]->Place().SetPosition({0, -45 - 4.2f, 0});
    PutBallAt({0, from, -8.6f});
    for (int i = 0; i < 90 && Ball().m_rigidbody().Velocity().y <= 0; ++i) Loop::RunFrame(longFrame);
    EXPECT_EQ(Ball().currentPlatformId, 5) << "from " << from;
    EXPECT_EQ(mc::Score(), 1 + 2 + 3 + 4 + 5);
  }
}

TEST_F(RulesTest, SixRingsInARowCompleteAChallenge) {
  for (const auto& [rings, isFeat] : {std::pair("s.x....#F", false), {".....#.F", false}, {"......#F", true}}) {
    Scenes::Load("MainScene");
    Build(0, rings);
    Fall(2);
    EXPECT_EQ(SkinAchievementManager::IsChallengeDone(SkinChallenge::SixFloors), isFeat) << rings;
  }
}

TEST_F(RulesTest, MissionsCountFallsFromTheRingWhereTheyBegan) {
  const struct {
    const char* rings;
    int untouched, doubles, triples, fives;
  } falls[] = {{"##F", 0, 0, 0, 0}, {"#.#F", 1, 1, 0, 0}, {"#....#F", 4, 1, 1, 1}};
  for (const auto& [rings, untouched, doubles, triples, fives] : falls) {
    Scenes::Load("MainScene");
    Build(0, rings);
    std::map<std::string, int, std::less<>> counted;
    SingularMissionsManager::Reported.Add(
        &Ball(), [&counted](std::string_view what, int count) { counted[std::string(what)] += count; });
    Fall(1);
    Base::Instance()->Place().SetRotation(Rotation::Yaw(70));  // the gap is beside the ball
    RunUntil(2, [] { return Ball().currentPlatformId == 1; });
    Base::Instance()->Place().SetRotation({});
    Fall(1);
    EXPECT_EQ(counted["PASS_PLATFORMS"], untouched) << rings;
    EXPECT_EQ(counted["DOUBLE_FALLS"], doubles) << rings;
    EXPECT_EQ(counted["TRIPLE_FALLS"], triples) << rings;
    EXPECT_EQ(counted["LONG_FALLS"], fives) << rings;
  }
}

TEST_F(RulesTest, ForceBreaksNoFinishAndShowsNoPointsInMissions) {
  for (const LevelType type : {LevelType::NORMAL, LevelType::MISSION}) {
    Scenes::Load("MainScene");
    Build(1, "##F");
    Ball().StopBall();
    LevelManager::Instance()->levelType = type;
    int told = 0;
    Ball().ScoreAwarded.Add([&](int amount) { told += amount; });
    for (int i = 0; i < 4; ++i) Ball().ForceDestroy(nullptr, false, false);
    EXPECT_EQ(Ball().currentPlatformId, 2);
    EXPECT_EQ(mc::Score(), 4);
    EXPECT_EQ(told, type == LevelType::MISSION ? 0 : 4);
  }
}

// For rings whose surfaces are direct children. The pieces of a breaking ring are no longer children of it.
TEST_F(RulesTest, AnUnbreakableRingTouchedLastEndsTheCombo) {
  Build(4, "....F");
  Base::Instance()->platforms[0]->Get<GamePlatformView>()->IsDestructible = false;
  std::vector<int> told;
  Ball().ScoreAwarded.Add([&](int amount) { told.push_back(amount); });
  Ball().ComboAwarded.Add([&](int amount, bool) { told.push_back(amount); });
  Ball().scoreInRow = 10;
  Ball().PlatformProgressTrackerSystem().platformsInRow = 1;
  Ball().currentPlatform = Base::Instance()->platforms[0]->Place().Children()[0];
  PutBallAt({0, -2, -8.6f});
  Loop::RunFrame(frame);
  EXPECT_THAT(told, ElementsAre(10, 10));
  EXPECT_EQ(mc::Score(), 10);
  EXPECT_EQ(Ball().scoreInRow, 5);
  EXPECT_EQ(Ball().PlatformProgressTrackerSystem().platformsInRow, 0);
  EXPECT_EQ(Ball().currentPlatformId, 2);
}

TEST_F(RulesTest, AChargeDoesNotProtectTheBallFromABoss) {
  Build(0, "...xF");
  Ball().bossLevel = true;
  EXPECT_THAT(Fall(1), ElementsAre("FAILURE fever ring 3 score 6 combo 1"));
}

TEST_F(RulesTest, AChargedBallLosesALifeInABossLevel) {
  Build(0, "...xF");
  LevelManager::Instance()->levelType = LevelType::BOSS;
  const int lives = LifeSystemManager::Instance()->GetLives();
  RunUntil(3, [] { return Ball().currentPlatformId == 4; });
  EXPECT_EQ(LifeSystemManager::Instance()->GetLives(), lives - 1);
}

// In the reward levels of Base::CreateLevel, rings count for nothing.
TEST_F(RulesTest, FeverRingsAndBouncesCountExceptInRewardLevels) {
  for (const auto& [isReward, group, onFire] : {std::tuple(false, -1, 4), {true, 17, 4}, {true, -1, 0}}) {
    const ConfigOverride config(KWZRemoteConfig{.SagaMapLevelGroupIndex = group});
    Scenes::Load("MainScene");
    Build(0, "......##F");
    Base::Instance()->isRewardLevel = isReward;
    int counted = 0;
    SingularMissionsManager::Reported.Add(&Ball(), [&counted](std::string_view what, int count) {
      if (what == "FEVER_PLATFORMS") counted += count;
    });
    Fall(4);
    EXPECT_EQ(counted, onFire) << isReward << group;
    EXPECT_EQ(Ball().PlayerRunTrackingSystem().maxPlatformBounceCount > 0, onFire > 0) << isReward << group;
    EXPECT_EQ(Ball().PlayerRunTrackingSystem().currentFeverPlatformPassed, 0);
  }
}

TEST_F(RulesTest, AMagnetHoldsTheBallAlsoWhenItIsDead) {
  Build(0, "m#F");
  RunUntil(2, [] { return Ball().m_rigidbody().IsKinematic(); });
  const float height = Height();
  Run(1);
  EXPECT_EQ(Height(), height);
  Ball().Fail(false);  // the squashed ball no longer touches the ring
  Run(1);
  EXPECT_EQ(Height(), height);
  Ball().Revive();
  Run(0.2);
  EXPECT_FALSE(Ball().m_rigidbody().IsKinematic());
}

TEST_F(RulesTest, ABrokenMagnetReleasesTheBall) {
  Build(0, "m#F");
  RunUntil(2, [] { return Ball().m_rigidbody().IsKinematic(); });
  Ball().ForceDestroyVisual(*Base::Instance()->platforms[0], nullptr);
  RunUntil(2, [] { return Ball().currentPlatformId == 1; });
}

TEST_F(RulesTest, AMagnetTurnedAwayWhileTheBallWasInactiveReleasesIt) {
  Build(0, "m#F");
  RunUntil(2, [] { return Ball().m_rigidbody().IsKinematic(); });
  Ball().Object().SetActive(false);
  Base::Instance()->Place().SetRotation(Rotation::Yaw(70));  // the gap is beside the ball
  Run(0.1);
  Ball().Object().SetActive(true);
  RunUntil(2, [] { return Ball().currentPlatformId == 1; });
}

// A long piece usually breaks into wedges. A piece that the ball breaks through must stay whole, or its splat would
// stay in the air.
TEST_F(RulesTest, APieceThatTheBallBreaksThroughIsNotCutIntoWedges) {
  Build(0, "sxxF");
  const PlatformMesh& piece = *Base::Instance()->platforms[1]->Place().Children().back()->FindBelow<PlatformMesh>();
  PlatformMesh::Prepare(*piece.shape, 30);
  Run(0.1);
  const Ref<Renderer> look = piece.meshFilter;
  const Ref<Mesh> whole = look->ShownMesh();
  ASSERT_TRUE(whole);
  RunUntil(2, [] { return Ball().currentPlatformId == 2; });
  EXPECT_EQ(look->ShownMesh(), whole);
}

TEST_F(RulesTest, LivesTakeHitsUntilTheLastOne) {
  const ConfigOverride lives(KWZLifeSystemConfig{.EnabledForNormal = true, .StartLives = 2});
  Build(0, ".xxF");
  LifeSystemManager::Instance()->ResetForNewLevel();
  EXPECT_THAT(Fall(2), ElementsAre("bounce ring 2 score 4 combo 1", "FAILURE ring 2 score 4 combo 1"));
  EXPECT_EQ(LifeSystemManager::Instance()->GetLives(), 0);
}

TEST_F(RulesTest, HittingTwoPiecesAtOnceTakesOneLife) {
  const ConfigOverride lives(KWZLifeSystemConfig{.EnabledForNormal = true, .StartLives = 2});
  Build(0, ".XXF");
  LifeSystemManager::Instance()->ResetForNewLevel();
  EXPECT_THAT(Fall(2), ElementsAre("bounce ring 2 score 4 combo 1", "FAILURE ring 2 score 4 combo 1"));
  EXPECT_EQ(LifeSystemManager::Instance()->GetLives(), 0);
}

TEST_F(RulesTest, TheMegaFeverButtonFollowsTheFinger) {
  Build(0, ".#F");
  MegaFeverBoostManager& fever = *MegaFeverBoostManager::Instance();
  fever.UseBooster();
  Run(0.5);  // until the button has appeared
  MegaFeverBoosterButtonUI& button = *fever.boosterButtonUI;
  button.followFinger = true;
  button.destination = button.Get<Rect>();
  const Rect& shown = *button.container->Get<Rect>();
  const Vec2 place = shown.Position();
  button.touch->Pressed.Raise(shown.Size() * 0.5f + Vec2{40, 0});
  EXPECT_GT(shown.Position().x, place.x + 10);
  button.touch->Released.Raise({});
  Run(0.3);
  EXPECT_NEAR(shown.Position().x, place.x, 0.1f);

  button.touch->Pressed.Raise(shown.Size() * 0.5f + Vec2{40, 0});
  fever.Hide();  // the level ends
  fever.UseBooster();
  EXPECT_NEAR(shown.Position().x, place.x, 0.1f);
}

TEST_F(RulesTest, AStreakCountsAtTheBounceAndIsLostWithTheBall) {
  const ConfigOverride streak(VTL_ScoreStreak{.levelScore = true});
  Build(0, "...#..x");
  EXPECT_THAT(Fall(2), ElementsAre("bounce ring 4 score 10 combo 1", "FAILURE ring 6 score 10 combo 1"));
}

TEST_F(RulesTest, AStreakEndsWhenTheRunIsLeft) {
  const ConfigOverride streak(VTL_ScoreStreak{.levelScore = true});
  Build(0, "........");
  RunUntil(2, [] { return ScoreStreak::Count > 1; });
  Scenes::Load("MainScene");
  Run(2);  // the new ball bounces
  EXPECT_EQ(mc::Score(), 0);
}

TEST_F(RulesTest, TheLastFallOfAMissionCounts) {
  const ConfigOverride streak(VTL_ScoreStreak{.levelScore = true});
  Build(0, "..F");
  Base::Instance()->platforms.back()->Add<LevelEndPlatform>();
  Fall(1);
  EXPECT_EQ(mc::Score(), 3);
}

TEST_F(RulesTest, ARevivedBallGetsABlockToStandOn) {
  const ConfigOverride noBoost(KWZCasualUIConfig{.AddBoostOnRevive = false});
  Build(0, "..xF");
  Fall(1);
  Ball().Revive();
  EXPECT_THAT(Fall(2), ElementsAre("bounce ring 1 score 3 combo 1", "bounce ring 1 score 3 combo 1"));
}

TEST_F(RulesTest, ABallRevivedWithoutABoostStaysAboveWhatKilledIt) {
  for (const bool isMission : {true, false}) {  // a boost would dive past the gems of a mission
    const ConfigOverride boost(KWZCasualUIConfig{.AddBoostOnRevive = isMission});
    for (const float spacing : {11.0f, 15.0f, 44.0f}) {  // the least, the usual and the greatest in our levels
      Build(0, "..xF");
      LevelManager::Instance()->levelType = isMission ? LevelType::MISSION : LevelType::NORMAL;
      const auto& rings = Base::Instance()->platforms;
      for (const std::size_t i : {2u, 3u}) {
        rings[i]->Place().SetPosition(rings[i - 1]->Place().Position() - Vec3{0, spacing, 0});
      }
      Fall(1);
      ASSERT_NE(Phase(), GamePhase::GAME);
      Ball().Revive();
      Run(3);
      EXPECT_EQ(Phase(), GamePhase::GAME) << spacing;
      EXPECT_EQ(Ball().currentPlatformId, 1) << spacing;
      Ball().Fail(false);
    }
  }
}

TEST_F(RulesTest, ARevivedBallStandsOnItsBlockWhereverItDied) {
  const ConfigOverride noBoost(KWZCasualUIConfig{.AddBoostOnRevive = false});
  Build(0, "...F");
  PutBallAt({7.4f, Height(), 4.3f});
  Run(0.5);
  Ball().Fail(false);
  Run(0.1);
  Ball().Revive();
  Run(2);
  EXPECT_EQ(Ball().currentPlatformId, 0);
}

TEST_F(RulesTest, PassingTheBlockOfARevivedBallCountsOnce) {
  const ConfigOverride noBoost(KWZCasualUIConfig{.AddBoostOnRevive = false});
  Build(0, "..xF");
  Fall(1);
  Ball().Revive();
  PutBallAt({8.6f, Height(), 0});  // above the gap beside the block
  RunUntil(2, [] { return Ball().currentPlatformId == 3; });
  EXPECT_EQ(Ball().scoreInRow, 2) << "the hidden ring behind the block must not count";
}

TEST_F(RulesTest, PassingTheBlockOfABallRevivedTwiceCountsOnce) {
  const ConfigOverride noBoost(KWZCasualUIConfig{.AddBoostOnRevive = false});
  Build(0, "..xF");
  Fall(1);
  Ball().Revive();
  Run(1);
  Ball().Fail(false);
  Run(0.1);
  Ball().Revive();
  PutBallAt({8.6f, Height(), 0});  // above the gap beside the block
  RunUntil(2, [] { return Ball().currentPlatformId == 4; });
  EXPECT_EQ(Ball().scoreInRow, 1) << "the ring and the block behind the last block must not count";
}

// The player has just watched a video, and does not touch the screen yet.
TEST_F(RulesTest, ARevivedBallIsBoostedPastWhatKilledItAndLandsSafely) {
  Build(0, "..xxxxxxF");
  Fall(1);
  Ball().Revive();
  EXPECT_THAT(Fall(2), ElementsAre("bounce ring 7 score 23 combo 1", "bounce ring 7 score 23 combo 1"));
}

TEST_F(RulesTest, ABallRevivedCloseAboveTheFinishReachesIt) {
  Build(0, "..xxxxF");
  Fall(1);
  Ball().Revive();
  RunUntil(3, [] { return Phase() == GamePhase::SUCCESS; });
}

TEST_F(RulesTest, ARevivedBallHasAShieldInABossLevel) {
  for (const LevelType type : {LevelType::NORMAL, LevelType::BOSS}) {
    Build(0, "...F");
    LevelManager::Instance()->levelType = type;
    Ball().Fail(false);
    Ball().Revive();
    EXPECT_EQ(Ball().isInShield, type == LevelType::BOSS);
  }
}

TEST_F(RulesTest, ARevivedBallDivesWhenAFrameComesBeforeThePhysicsStep) {
  Build(0, "..xxxxxxF");
  Fall(1);
  Loop::RunFrame(Clock::StepStart() + 0.021 - Clock::GameTime());
  Ball().Revive();
  EXPECT_THAT(Fall(1), ElementsAre("bounce ring 7 score 23 combo 1"))
      << "the ring that killed the ball must not make the ball bounce";
}

TEST_F(RulesTest, ABoostIgnoresSlowMotionAndStopsInAPause) {
  Build(0, std::string(12, '#') + "F");
  Ball().Boost(5, 0.15f, FeverTypes::Default);
  Clock::SetTimeScale(0.2f);
  Run(0.4);
  EXPECT_EQ(Ball().currentPlatformId, 3);
  GamePause::Hold(GamePause::Reason::Settings);
  Run(1);
  EXPECT_EQ(Ball().currentPlatformId, 3);
  GamePause::Release(GamePause::Reason::Settings);
  Run(0.3);
  EXPECT_EQ(Ball().currentPlatformId, 5);
  Clock::SetTimeScale(1);
}

TEST_F(RulesTest, ABoostBreaksOneRingAtATimeAfterALongFrame) {
  Build(0, std::string(12, '#') + "F");
  Ball().Boost(5, 0.15f, FeverTypes::Default);
  RunUntil(1, [] { return Ball().PowerUps().boostStepCount == 4; });
  Loop::RunFrame(0.6);
  EXPECT_EQ(Ball().PowerUps().boostStepCount, 3);
  Run(0.02);
  EXPECT_GE(Ball().PowerUps().boostStepCount, 2);
  Run(0.5);
  EXPECT_EQ(Ball().PowerUps().boostStepCount, 0);
}

TEST_F(RulesTest, ABoostExtendedWithoutADelayBreaksAllItsRings) {
  Build(0, std::string(12, '#') + "F");
  Ball().Boost(2, 0.15f, FeverTypes::Default);
  RunUntil(1, [] { return Ball().currentPlatformId == 1; });
  Ball().Boost(3, 0, FeverTypes::Default);
  Run(0.4);
  EXPECT_EQ(Ball().PowerUps().boostStepCount, 0);
  EXPECT_FALSE(Ball().isInBoost);
}

TEST_F(RulesTest, ABoostedBallTouchesNoRingOnItsWayInLongFrames) {
  for (const float from : {8.0f, 9.0f, 10.0f, 11.0f, 12.0f}) {
    Scenes::Load("MainScene");
    Build(0, "b###########F");
    PutBallAt({0, from, -8.6f});
    RunUntil(2, [] { return Ball().isInBoost; });
    while (Ball().PowerUps().boostStepCount > 0) Loop::RunFrame(1.0 / 30);
    EXPECT_EQ(Ball().currentPlatformId, 5) << "from " << from;
  }
}

TEST_F(RulesTest, ABoostedBallTouchesNoRingOnItsWayInUnevenFrames) {
  base::Random lengths(1);
  for (int run = 0; run < 30; ++run) {
    Scenes::Load("MainScene");
    Build(0, "b###########F");
    PutBallAt({0, lengths.Between(8.0f, 12.0f), -8.6f});
    RunUntil(2, [] { return Ball().isInBoost; });
    while (Ball().PowerUps().boostStepCount > 0) {
      const bool stumbles = lengths.Below(20) == 0;
      Loop::RunFrame(stumbles ? 0.2f : lengths.Between(0.008f, 0.05f));
    }
    EXPECT_EQ(Ball().currentPlatformId, 5) << "in run " << run;
  }
}

TEST_F(RulesTest, ABoostedBallFallsEvenly) {
  Build(0, std::string(12, '#') + "F");
  Ball().Boost(8, 0.15f, FeverTypes::Default);
  RunUntil(1, [] { return Ball().currentPlatformId == 3; });
  while (Ball().isInBoost) {
    EXPECT_NEAR(Ball().m_rigidbody().Velocity().y, -15 / 0.15f, 5) << "above ring " << Ball().currentPlatformId;
    Loop::RunFrame(frame);
  }
}

TEST_F(RulesTest, ABoostThatStartsAtALandingBreaksNoExtraRing) {
  Build(0, std::string(12, '#') + "F");
  PutBallAt({0, 3.6f, -8.6f});
  Ball().m_rigidbody().SetVelocity({0, -50, 0});
  Ball().Boost(5, 0.15f, FeverTypes::Default);
  RunUntil(2, [] { return !Ball().isInBoost; });
  EXPECT_EQ(Ball().currentPlatformId, 5);
}

TEST_F(RulesTest, ABoostIsPraisedForEachRingOrOnceWithPraiseTiers) {
  for (const auto& [hasTiers, praisedBefore, times] : {std::tuple(false, true, 5), {true, false, 1}, {true, true, 0}}) {
    const ConfigOverride tiers(ComboTextRaritiesConfig{.Enabled = hasTiers});
    Scenes::Load("MainScene");
    Build(0, std::string(12, '#') + "F");
    int praised = 0;
    Ball().ComboAwarded.Add([&](int, bool) { ++praised; });
    Ball().Boost(5, 0.15f, FeverTypes::Default);
    Ball().PowerUps().boostPraiseShownAtPickup = praisedBefore;
    RunUntil(2, [] { return !Ball().isInBoost; });
    EXPECT_EQ(praised, times) << hasTiers << praisedBefore;
  }
}

TEST_F(RulesTest, AStoppedBoostProtectsTheBallOnceMore) {
  Build(0, "##xxxF");
  Ball().Boost(5, 0.15f, FeverTypes::Gold);
  RunUntil(1, [] { return Ball().currentPlatformId == 2; });
  Ball().StopBoost();
  EXPECT_EQ(Fall(2).back(), "FAILURE ring 3 score 9 combo 1");
}

TEST_F(RulesTest, AGoldenBoostLastsUntilTheBallTouchesSomething) {
  Build(0, "##xxxF");
  Ball().Boost(2, 0.15f, FeverTypes::Gold);
  RunUntil(1, [] { return Ball().PowerUps().pendingDisableBoost; });
  EXPECT_TRUE(Ball().isInBoost);
  EXPECT_EQ(Ball().currentPlatformId, 2);
  RunUntil(1, [] { return !Ball().isInBoost; });
  EXPECT_EQ(Ball().currentPlatformId, 3) << "the boost must break the ring that the ball touches";
  EXPECT_EQ(Fall(2).back(), "FAILURE ring 3 score 9 combo 1");
}

TEST_F(RulesTest, ABoostEndsWhenTheBallIsDisabledAtItsLastRing) {
  Build(0, std::string(12, '#') + "F");
  Ball().Boost(2, 0.15f, FeverTypes::Default);
  RunUntil(1, [] { return Ball().PowerUps().boostStepCount == 0; });
  Ball().SetEnabled(false);
  Run(0.1);
  Ball().SetEnabled(true);
  Run(0.2);
  EXPECT_FALSE(Ball().isInBoost);
}

TEST_F(RulesTest, ABoostedBallContinuesFromItsPlaceAfterBeingDisabled) {
  Build(0, std::string(12, '#') + "F");
  Ball().Boost(5, 0.15f, FeverTypes::Default);
  RunUntil(1, [] { return Ball().currentPlatformId == 2; });
  const float height = Height();
  Ball().SetEnabled(false);
  Ball().m_rigidbody().SetKinematic(true);
  Run(1);
  Ball().m_rigidbody().SetKinematic(false);
  Ball().SetEnabled(true);
  Run(0.03);
  EXPECT_GT(Height(), height - 10);
}

TEST_F(RulesTest, ASuspendedBoostLetsTheBallFall) {
  Build(0, std::string(12, '#') + "F");
  Ball().Boost(5, 0.15f, FeverTypes::Default);
  RunUntil(1, [] { return Ball().currentPlatformId == 2; });
  Ball().PowerUps().Suspend();
  RunUntil(1, [] { return Ball().currentPlatformId == 3; });  // the ball breaks every ring that it touches
  EXPECT_EQ(Ball().PowerUps().boostStepCount, 3);
  Ball().PowerUps().Resume();
  RunUntil(2, [] { return !Ball().isInBoost; });
  EXPECT_EQ(Ball().currentPlatformId, 6);
}

TEST_F(RulesTest, AFeverEndsInTimeWhenTheBallWasInactive) {
  Build(0, "##F");
  Ball().Fever();
  Run(2);
  Ball().Object().SetActive(false);
  Run(1);
  Ball().Object().SetActive(true);
  Run(1.8);
  EXPECT_TRUE(Ball().isInFever);
  Run(0.4);
  EXPECT_FALSE(Ball().isInFever);
}

TEST_F(RulesTest, ANewFeverLastsItsFullTimeWhateverWasBefore) {
  Build(0, "##F");
  Ball().isInFever = true;
  Ball().Fever();
  Run(3);
  EXPECT_TRUE(Ball().isInFever);
  Ball().isInFever = false;
  Ball().Fever();
  Run(4.8);
  EXPECT_TRUE(Ball().isInFever);
  Run(0.4);
  EXPECT_FALSE(Ball().isInFever);
}

TEST_F(RulesTest, ARewardWheelEndsTheLevelWithAnyReward) {
  using Reward = DiskLuckReward;
  const auto usual = std::exchange(Economy::Current().fixedDiskLuckReward, {});
  for (const Reward& reward : {Reward{30, Reward::RewardType::CASH}, Reward{30, Reward::RewardType::ATTACK}}) {
    Scenes::Load("MainScene");
    Run(0.2);
    Economy::Current().fixedDiskLuckReward = {reward};
    Build(0, "..");
    const int coins = CurrencyManager::GetCurrency();
    Preferences::Set(PlayerPrefsKeys::VORTEL_FAILS_COUNT, 2);
    GameObject& wheel = Template::Named("Luck disk").Copy(Base::Instance()->Place(), {.position = {0, -30, 0}});
    for (const Ref<Collider>& slot : wheel.FindAllBelow<Collider>()) slot->Object().SetTag(tags::Finish);
    RunUntil(5, [] { return !Ball().isActive; });
    Ball().PlayerRunFlowSystem().KeepWin();  // the phone is put away
    EXPECT_EQ(CurrencyManager::GetCurrency(), coins + 50);
    EXPECT_EQ(Preferences::GetInt(PlayerPrefsKeys::VORTEL_FAILS_COUNT), 0);
    RunUntil(20, [] { return Phase() == GamePhase::SUCCESS; });
    EXPECT_EQ(CurrencyManager::GetCurrency(), coins + (reward.rewardType == Reward::RewardType::CASH ? 80 : 50));
  }
  Economy::Current().fixedDiskLuckReward = usual;
}

TEST_F(RulesTest, ACoinIsPaidOnceAndFliesIntoTheBall) {
  Build(0, "..#F");
  GameObject& coin = Template::Named("Coin").Copy(Base::Instance()->Place(), {.position = {0, -5, -8.6f}});
  const int before = CurrencyManager::GetCurrency();
  const ConfigOverride worth(CoinsCollecting{.Value = 3});
  Fall(1);
  EXPECT_EQ(CurrencyManager::GetCurrency(), before + 3);
  EXPECT_FALSE(coin.Get<CollectibleBase>()->TryCollect());
  EXPECT_LT((coin.Place().Position() - Ball().Place().Position()).Length(), 3);
  Run(3);
  EXPECT_FALSE(coin.IsActive());
  Base::Instance()->ClearLevel();
  EXPECT_EQ(Ball().Object().FindBelow<CollectibleBase>(), nullptr)
      << "collected coins must not stay with the ball after the level";
}

TEST_F(RulesTest, ABounceCollectsAMissedCoin) {
  Build(0, "#F");
  const Vec3 onRingAbove = {0, 14.2f, -8.6f};  // the smallest distance between rings
  const GameObject& coin = Template::Named("Coin").Copy(Base::Instance()->Place(), {.position = onRingAbove});
  Run(0.1);
  ASSERT_FALSE(coin.Get<CollectibleBase>()->Collected());
  Fall(2);
  Run(0.5);
  EXPECT_TRUE(coin.Get<CollectibleBase>()->Collected());
}

TEST_F(RulesTest, ARevivedBallFindsThePickUpsItMissed) {
  const ConfigOverride noBoost(KWZCasualUIConfig{.AddBoostOnRevive = false});
  Build(0, "..xF");
  const Transform& coin = Template::Named("Coin").Copy(Base::Instance()->Place(), {.position = {0, -14, 8.6f}}).Place();
  Fall(1);
  Run(0.5);
  EXPECT_EQ(coin.Scale().x, 0) << "the coin must be hidden, since it would cover the score";
  Ball().Revive();
  Run(0.1);
  EXPECT_EQ(coin.Scale().x, 1);
}

TEST_F(RulesTest, AKeyIsCollectedAndShowsIt) {
  Build(0, "..#F");
  GameObject& key = Template::Named("Chest room key").Copy(Base::Instance()->Place(), {.position = {0, -5, 0}});
  const Ref<KeyCollectable> look = key.FindBelow<KeyCollectable>();
  Fall(1);
  EXPECT_TRUE(key.Get<CollectibleBase>()->Collected());
  EXPECT_FALSE(look->keyCollider->IsEnabled());
  EXPECT_EQ(look->anim->CurrentState(), "Taken");
}

TEST_F(RulesTest, OneLetterAndOneKeyCountPerLevel) {
  Build(0, "..#F");
  const int keys = ChestRoomKeysManager::Instance()->CurrentKeys();
  for (const float below : {5.0f, 9.0f}) {  // after a revive the ball can reach both distances
    for (const char* const pickUp : {"Letter", "Chest room key"}) {
      Template::Named(pickUp).Copy(Base::Instance()->Place(), {.position = {0, -below, 0}});
    }
  }
  Fall(2);
  EXPECT_EQ(LetterCollectionController::Instance()->CurrentLetters(), 1);
  EXPECT_EQ(ChestRoomKeysManager::Instance()->CurrentKeys(), keys + 1);
  ChestRoomKeysManager::DiscardPendingKeys();
  LetterCollectionController::DiscardPendingLetter();
}

TEST_F(RulesTest, MissedLettersAndKeysAppearAgainFurtherDown) {
  Scenes::Active().AddObject("Configuration").Add<RemoteConfigsLoader>();  // letters wait for the configuration
  sdk::MorvikTevlaBehaviour::Start();
  RunUntil(5, RemoteConfigsLoader::IsInitialized);
  const auto letters = LetterCollectionManager::Instance();
  const Ref<ChestRoomABManager> keys = ChestRoomABManager::Instance();
  Build(0, std::string(16, '#'));
  Base::Instance()->Place().SetRotation(Rotation::Yaw(150));  // as turned by the player
  int placed = 0;
  for (int seed = 1; seed < 30; ++seed) {
    Random::Shared() = Random(seed);
    letters->PrepareForNewLevel();
    letters->CompleteLevelPreparation();
    keys->PrepareForNewLevel();
    keys->CompleteLevelPreparation();
    for (int last = 0; const Ref<GameObject> letter = letters->SpawnLetter(); last = letters->spawnPos, ++placed) {
      EXPECT_GT(letters->spawnPos, last);
      EXPECT_LT(letter->Place().Forward().z, 0.01f) << "the letter must not be on the side of the ball";
    }
    for (int last = 0; keys->SpawnKey(); last = keys->spawnPos, ++placed) EXPECT_GT(keys->spawnPos, last);
  }
  EXPECT_GT(placed, 60) << "missed letters and keys must appear again";
  keys->spawnRange = 0;
  keys->PrepareForNewLevel();
  keys->CompleteLevelPreparation();
  EXPECT_TRUE(keys->SpawnKey());
  EXPECT_FALSE(keys->SpawnKey());
  RemoteConfigsLoader::Instance()->Destroy();
  sdk::MorvikTevlaBehaviour::Stop();
}

TEST_F(RulesTest, KeysAndLettersHangApartAndWithinReach) {
  Build(0, std::string(16, '.'));
  for (const Ref<GameObject>& ring : Base::Instance()->platforms) {
    for (const Transform* piece : ring->Place().Children()) piece->Object().SetActive(false);
    for (const float from : {195.0f, 270.0f}) scenes::AddSegment(*ring, scenes::Piece::Fail, from, 75);
  }
  Run(0.1);
  for (int seed = 1; seed < 30; ++seed) {
    Random::Shared() = Random(seed);
    const Ref<GameObject> key = PutOverRing(Template::Named("Chest room key"), 5),
                          letter = PutOverRing(Template::Named("Letter"), 5);
    for (const Ref<GameObject>& one : {key, letter}) {
      EXPECT_GT(one->Place().Forward().z, -0.71f) << "a pick-up must not hang above danger only";
    }
    EXPECT_GT((key->Place().Forward() - letter->Place().Forward()).Length(), 0.69f)
        << "the key and the letter must not overlap";
    key->Destroy();
    letter->Destroy();
    Run(frame);
  }
}

TEST_F(RulesTest, RingsBreakWhenTheBallPassesThem) {
  Build(0, "..#F");
  Fall(3);
  std::vector<bool> stands;
  for (const Ref<GameObject>& ring : Base::Instance()->platforms) stands.push_back(ring->IsActive());
  EXPECT_THAT(stands, ElementsAre(false, false, true, true));
}

TEST_F(RulesTest, NothingStaysAboveTheBall) {
  Build(0, ".#F");
  const Ref<GameObject> ring = Base::Instance()->platforms[0];
  ring->Get<GamePlatformView>()->IsDestructible = false;
  const Ref<GameObject> coin = Template::Named("Coin").Copy(Base::Instance()->Place(), {.position = {8.6f, 3, 0}});
  const Ref<GroupBreakTrigger> block = Template::Named("Ring stack")
                                           .Copy(Base::Instance()->Place(), {.position = {0, 40, 0}})
                                           .FindBelow<GroupBreakTrigger>();
  Fall(2);
  EXPECT_FALSE(ring->IsActive());
  EXPECT_EQ(coin->Place().Scale().x, 0);
  EXPECT_EQ(block->Place().Scale().x, 0);
  EXPECT_FALSE(coin->Get<CollectibleBase>()->Collected());
}

// Analytics uses the types to report where players fail.
TEST_F(RulesTest, RingsKnowTheirPlatformType) {
  const std::pair<const char*, PlatformType> rings[] = {
      {"Ring begin 1", PlatformType::Begin}, {"Add__layer easy 3", PlatformType::Easy},
      {"Ring hard 2", PlatformType::Hard},   {"Finish ring", PlatformType::Special},
      {"Ring glass", PlatformType::Glass},   {"Ring paddle", PlatformType::Flipping}};
  for (const auto& [name, type] : rings) {
    EXPECT_EQ(Template::Named(name).Prototype().Get<GamePlatformView>()->platformType, type) << name;
  }
}

TEST_F(RulesTest, ASinkingRingTurnsOnlyUnderALanding) {
  for (const bool lands : {false, true}) {
    Scenes::Load("MainScene");
    Build(0, "###F");
    constexpr float overGap = 60, overSafe = 12;
    const float yaw = lands ? overSafe : overGap;
    const Pose pose{.position = {0, 0, 0}, .rotation = Rotation::Yaw(yaw)};
    GameObject& ring = Template::Named("Ring sinking").Copy(Base::Instance()->Place(), pose);
    Base::Instance()->platforms[0]->Destroy();
    Base::Instance()->platforms[0] = ring;
    RunUntil(2, [&] { return Ball().currentPlatformId == 1 || Ball().m_rigidbody().Velocity().y > 0; });
    EXPECT_EQ(Ball().currentPlatformId, lands ? 0 : 1);
    Run(0.3);
    EXPECT_EQ(std::abs(ring.Place().LocalRotation().ToEuler().y - yaw) > 1, lands);
  }
}

TEST_F(RulesTest, PiecesOfAGroupFlyToBothSides) {
  RingDebris::Instance()->style = {};
  Build(0, "##F");
  GameObject& ring = Template::Named("Ring stack").Copy(Base::Instance()->Place());
  Run(0.02);  // the rings move apart
  const Ref<Transform> first = ring.Place().Children()[0], second = ring.Place().Children()[1];
  Ball().ForceDestroyVisual(ring, nullptr);
  Run(0.2);
  const Vec3 right = MainCamera::Instance()->GameplayCamera()->Place().Right();
  EXPECT_GT(Dot(first->Position(), right), 10);
  EXPECT_LT(Dot(second->Position(), right), -10);
}

}  // namespace
}  // namespace game
