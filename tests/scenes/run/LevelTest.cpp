// A played level: the effect of touches, and the movement of the ball.
#include "Level.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/render/Trail.h"
#include "engine/tween/Animator.h"
#include "engine/ui/Group.h"
#include "game/common/config/LevelEndConfigs.h"
#include "game/run/adverts/PlaneModeController.h"
#include "game/run/ball/BallVisualMotion.h"
#include "game/run/ball/PlayerRunFlow.h"
#include "game/run/ballskins/BallDresser.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/controls/PlayerController.h"
#include "game/run/effects/PlayerRotateSound.h"
#include "game/run/finish/BonusEndPlatformView.h"
#include "game/run/finish/BonusEndUI.h"
#include "game/run/finish/FinishHitFeedback.h"
#include "game/run/hud/UI.h"
#include "game/save/CurrencyManager.h"
#include "scenes/run/ball/BallSkins.h"
#include "sdk/ads/MorvikAds.h"
#include "sdk/ads/SimulatedAds.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"
#include "sdk/core/PlatformUtils.h"

namespace game {
namespace {

TEST_F(LevelTest, TheBallBouncesBeforeTheStart) {
  const auto rises = [] { return Ball().m_rigidbody().Velocity().y > 0; };
  RunUntil(1, rises);
  EXPECT_NEAR(Height(), 16, 1.3);
  float highest = 0;
  double seconds = 0;
  for (bool fell = false; !(fell && rises()) && seconds < 2; seconds += frame) {
    fell = fell || !rises();
    highest = std::max(highest, Height());
    Loop::RunFrame(frame);
  }
  EXPECT_NEAR(highest - 16, 9.5, 0.5);
  EXPECT_NEAR(seconds, 0.8, 0.07);
  EXPECT_EQ(Phase(), GamePhase::MAIN_MENU);
}

TEST_F(LevelTest, TheFirstTouchStartsTheRunAndTurnsTheView) {
  Run(0.2);
  Touch(Input::Touch::Press, 0.3f);
  Run(0.05);
  EXPECT_EQ(Phase(), GamePhase::GAME);
  EXPECT_EQ(Yaw(), 0);

  const Vec3 before = Ball().Place().Position();
  Touch(Input::Touch::Move, 0.55f);
  Loop::RunFrame(frame);
  EXPECT_GT(Yaw(), 10) << "the view must turn in the same frame as the finger";
  EXPECT_GT(Ball().Get<PlayerRotateSound>()->playerController->GetLastDeltaDrag(), 0) << "the turn must be audible";
  Run(7 * frame);
  EXPECT_GT(Yaw(), 0.95f * 90);
  EXPECT_LE(Yaw(), 90.01f);
  const Vec3 after = Ball().Place().Position();
  EXPECT_NEAR(std::hypot(after.x, after.z), std::hypot(before.x, before.z), 0.001);
  EXPECT_GT((after - before).Length(), 10) << "the ball must stay in front of the camera";
}

TEST_F(LevelTest, AFlickTurnsTheViewEquallyFarInLongFrames) {
  constexpr float way = 0.25f;
  const auto flick = [] {
    Touch(Input::Touch::Press, 0.3f);
    Loop::RunFrame(0.05);
    Touch(Input::Touch::Move, 0.3f + way / 2);
    Loop::RunFrame(0.05);
    Touch(Input::Touch::Move, 0.3f + way);
    Touch(Input::Touch::Release, 0.3f + way);
    Loop::RunFrame(0.05);
  };
  Run(0.2);
  flick();
  for (int i = 0; i < 20; ++i) Loop::RunFrame(0.05);
  EXPECT_NEAR(Yaw(), way * 360, 0.1f);
  flick();
  flick();
  for (int i = 0; i < 20; ++i) Loop::RunFrame(0.05);
  EXPECT_GT(Yaw(), 3 * way * 360 - 10) << "the second of two quick flicks must not cut off the first";
}

TEST_F(LevelTest, ABallHeldBackByAWallStaysInTheMiddleOfTheView) {
  Run(0.2);
  Touch(Input::Touch::Press, 0.3f);
  Run(0.05);
  const Rotation turn = Rotation::Yaw(30);
  GameObject& wall = Scenes::Active().AddObject(
      "Wall", {.position = turn * Ball().Place().Position(), .rotation = turn, .scale = {1, 80, 12}});
  wall.Add<MeshCollider>().SetMesh(Mesh::Named("cube"));
  Touch(Input::Touch::Move, 0.45f);
  Run(0.3);
  const Transform& view = MainCamera::Instance()->Place();
  EXPECT_NEAR(view.ToLocal(Ball().Place().Position()).x, 0, 0.01);
  EXPECT_NEAR(Dot(Ball().Place().Forward(), view.Right()), 0, 0.001);
}

static void Wear(int skin) {
  Scenes::Active().AddObject("Skins").Add<SkinDatabase>().loadAssets = scenes::LoadSkins;
  Loop::RunFrame(frame);
  BallDresser::Instance()->SetBetterSkin(skin);
}

// On fast screens some frames have no physics step: only the drawn ball moves in them.
TEST_F(LevelTest, TheTrailOfASkinMovesWithTheDrawnBall) {
  constexpr int cherryPop = 2;
  Wear(cherryPop);
  Run(0.1);
  const Transform& drawn = *Ball().Get<BallVisualMotion>()->visualRoot;
  const auto trails = Ball().Object().FindAllBelow<engine::Trail>();
  const auto worn =
      std::ranges::find(trails, "Trail of Cherry Pop", [](const auto& trail) { return trail->Object().Name(); });
  ASSERT_NE(worn, trails.end());
  for (int i = 0; i < 12; ++i) {
    Loop::RunFrame(1.0 / 120);
    ASSERT_FALSE((*worn)->Points().empty());
    EXPECT_NEAR((*worn)->Points().back().y, drawn.Position().y, 0.1f);
  }
}

TEST_F(LevelTest, ThePaintPotLeavesSplatsAndDropsInTheColourOfTheRings) {
  constexpr int paintPot = 10;
  Wear(paintPot);
  for (const bool isBlue : {false, true}) {
    SCOPED_TRACE(isBlue);
    Material::Named("ring").SetColor("_MidColor", Color::Hex(isBlue ? "A0A0FF" : "FFA0A0"));
    Run(1);  // at least one bounce
    Color splat = Color::Clear;
    for (const Ref<Renderer>& paint : Ball().currentPlatform->Object().FindAllBelow<Renderer>()) {
      if (paint->overrides.Has("_Shape")) splat = paint->overrides.Color("_Color");  // the latest comes last
    }
    EXPECT_EQ(splat.b > splat.r, isBlue);
    Color drop = Color::Clear;
    for (const Ref<Particles>& drops : Ball().Object().FindAllBelow<Particles>()) {
      if (drops->Object().Name() == "Trail of Paint Pot") drop = drops->Style().colors.front();
    }
    EXPECT_EQ(drop, splat);
  }
}

TEST_F(LevelTest, TheBallReachesTheFinishAndTheNextLevelFollows) {
  Run(0.1);
  const int finish = Base::PlatformCount() - 1;
  AutoPlayer::Instance()->autoPlayActive = true;
  RunUntil(60, [] { return Phase() == GamePhase::SUCCESS; });
  EXPECT_GE(Ball().currentPlatformId, finish);
  EXPECT_GT(mc::Score(), 0);
  EXPECT_EQ(PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Get(0), 1);
}

TEST_F(LevelTest, TheBallCanContinueBelowEachMultiplierButTheLast) {
  const ConfigOverride offers(BonusEndContinue{.IsEnabled = true});
  const ConfigOverride feel(VTL_LevelFinishFeelConfig{.enabled = true});
  sdk::MorvikAds::Initialize(std::make_unique<sdk::SimulatedAds>(), true);
  const auto isOffered = [] { return BonusEndUI::Instance()->canvasGroup->IsInteractable(); };
  for (const bool isLast : {false, true}) {
    Run(0.1);
    AutoPlayer::Instance()->autoPlayActive = true;
    RunUntil(60, [] { return Phase() == GamePhase::BONUSEND; });
    for (const auto& platform : Base::Instance()->bonusEndPlatforms) platform->isFinishPlatform = isLast;
    if (const Ref<FinishHitFeedback> hit = First<FinishHitFeedback>()) {  // from the second scene on
      const Group& flash = *hit->flashWhiteTimeline->Get<Group>();
      EXPECT_GT(flash.Alpha(), 0);
      Run(0.5);
      EXPECT_EQ(flash.Alpha(), 0) << "the flash of the finish must not stay over the multipliers";
    }
    if (!isLast) {
      RunUntil(20, isOffered);
      BonusEndUI::Instance()->ContinueRVFunc();
      RunUntil(5, [height = Height()] { return Height() < height - 5; });
    }
    RunUntil(40, [&] { return Phase() == GamePhase::SUCCESS || isOffered(); });
    EXPECT_FALSE(isOffered()) << isLast;
    Scenes::Load("MainScene");
    Run(0.5);
  }
  sdk::MorvikAds::Close();
}

TEST_F(LevelTest, ADeadlyPieceEndsTheRun) {
  Run(0.1);
  Ref<Transform> danger;
  for (int ring = 0; ring < Base::PlatformCount() && !danger; ++ring) {
    for (const auto& surface : Base::Instance()->platforms[static_cast<std::size_t>(ring)]->FindAllBelow<Collider>()) {
      if (surface->Object().Tag() == tags::Fail) danger = surface->Place();
    }
    Ball().currentPlatformId = ring;
  }
  ASSERT_TRUE(danger);
  const Vec3 inside = danger->Position() + Rotation::Yaw(15) * danger->Right() * 8.6f;
  PutBallAt(inside + Vec3{0, 6, 0});
  Ball().scoreInRow = 1;
  RunUntil(1, [] { return Phase() == GamePhase::FAILURE; });
  EXPECT_FALSE(Ball().isActive);
}

// The ball passes rings without a touch, as on a tower that turns automatically.
TEST_F(LevelTest, ABallThatIsNotStartedWaitsForTheConnection) {
  sdk::AnalyticsStorageHelper::Instance().IncrementGameCount();
  Scenes::Active().AddObject("Gate").Add<PlaneModeController>();
  Run(0.1);
  Device::Pretend("en", false);
  Ball().Fail(false);
  const auto pass = [](std::size_t ring) {
    PutBallAt(Base::Instance()->platforms[ring]->Place().Position() + Vec3{0, -2, -8.6f});
    Loop::RunFrame(frame);
  };
  pass(0);
  EXPECT_TRUE(Ball().isActive);
  EXPECT_EQ(Phase(), GamePhase::MAIN_MENU);
  Device::Pretend("en", true);
  pass(1);
  EXPECT_EQ(Phase(), GamePhase::GAME);
  Ball().Fail(false);
  EXPECT_EQ(Phase(), GamePhase::FAILURE);
}

TEST_F(LevelTest, ACoinRevivesTheBallOnce) {
  Run(0.1);
  Ball().PlayerRunFlowSystem().Fail(true);
  RunUntil(1, [] { return Phase() == GamePhase::FAILURE; });
  const int coins = CurrencyManager::GetCurrency();
  for (int tap = 0; tap < 2; ++tap) UI::Instance()->ReviveCoins();
  EXPECT_EQ(Phase(), GamePhase::GAME);
  EXPECT_EQ(CurrencyManager::GetCurrency(), coins - 1);

  CurrencyManager::SetCurrency(0);
  Ball().PlayerRunFlowSystem().Fail(true);
  RunUntil(1, [] { return Phase() == GamePhase::FAILURE; });
  UI::Instance()->ReviveCoins();
  EXPECT_EQ(Phase(), GamePhase::GAME);
  EXPECT_EQ(CurrencyManager::GetCurrency(), 0);
}

// The start platform must not hide the ball on the first ring.
TEST_F(LevelTest, TheStartPlatformBreaksBehindTheBall) {
  Run(0.1);
  const Ref<GameObject> start = Base::Instance()->startPlatform;
  const std::int64_t score = mc::Score();
  int rings = 0;
  Ball().OnBreakPlatform.Add([&] { ++rings; });
  PutBallAt(start->Place().Position() + Vec3{0, -4, -8.6f});
  RunUntil(1.5, [&] { return !start->IsActive(); });
  EXPECT_EQ(rings, 0) << "the start platform must not count as a ring";
  EXPECT_EQ(mc::Score(), score);
  EXPECT_EQ(Ball().currentPlatformId, 0);
}

TEST_F(LevelTest, ABoostBreaksTheStartPlatform) {
  Run(0.1);
  const Ref<GameObject> start = Base::Instance()->startPlatform;
  Ball().Boost(2, 0.1f, FeverTypes::Default);
  Run(0.1);
  EXPECT_TRUE(start->IsActive());  // its fragments still fly
  RunUntil(1.5, [&] { return !start->IsActive(); });
}

TEST_F(LevelTest, ABoostStartedWhileTheBallIsInactivePassesTheStartPlatform) {
  Run(0.1);
  Ball().Object().SetActive(false);
  Ball().Boost(5, 0.15f, FeverTypes::Default);
  Ball().Object().SetActive(true);
  RunUntil(2, [] { return !Ball().isInBoost; });
  EXPECT_LT(Height(), Base::Instance()->startPlatform->Place().Position().y);
}

// After a fall of any length, at any place of the ring.
TEST_F(LevelTest, TheBallNeverFallsThroughARing) {
  Run(0.1);
  const Ref<GameObject> ring = Base::Instance()->platforms.front();
  for (int i = 0; i < 30; ++i) {
    const float angle = 257 + 5.3f * static_cast<float>(i);  // the solid part of the ring
    PutBallAt(Rotation::Yaw(angle) * Vec3{8.6f, 0, 0} + Vec3{0, 60 + 0.37f * static_cast<float>(i), 0});
    RunUntil(3, [] { return Ball().m_rigidbody().Velocity().y > 0; });
    EXPECT_GT(Height(), ring->Place().Position().y + 2) << angle;
  }
}

bool IsSolidAt(const GameObject& ring, Vec3 place) {
  const auto pieces = ring.FindAllBelow<PlatformMesh>();
  return std::any_of(pieces.begin(), pieces.end(), [&](const Ref<PlatformMesh>& piece) {
    const Vec3 local = piece->Place().ToLocal(place);
    const float angle = std::atan2(-local.z, local.x) * 57.29578f;
    return (angle < 0 ? angle + 360 : angle) < piece->angle;
  });
}

// With the fastest possible flick, the ball neither passes through a ring nor gets caught at its edge.
class FlickTest : public LevelTest, public testing::WithParamInterface<int> {};

TEST_P(FlickTest, LeavesTheBallOutsideOfRings) {
  Random dice(GetParam());
  int passed = 0, still = 0;
  float before = Height();
  Touch(Input::Touch::Press, 0.5f);
  for (int i = 0; i < 60 * 60 && Phase() != GamePhase::SUCCESS && Phase() != GamePhase::BONUSEND; ++i) {
    if (i % 7 == 0) Touch(Input::Touch::Move, dice.Between(0.0f, 1.0f));
    const int ring = Ball().currentPlatformId;
    const Ref<GameObject> next = Base::Instance()->platforms[static_cast<std::size_t>(ring)];
    const float top = next->Place().Position().y + 1.5f + 0.78f;  // for the middle of the ball's collider
    const Vec3 place = Ball().Place().Position();                 // the ball falls before the view turns
    Ball().isImmortal = true;
    Ball().isActive = true;
    Ball().scoreInRow = 1;  // never in fever
    Loop::RunFrame(frame);
    if (before > top && Height() <= top) {
      ++passed;
      EXPECT_FALSE(IsSolidAt(*next, place)) << "ring " << ring;
    }
    still = std::abs(Height() - before) < 0.001f ? still + 1 : 0;
    ASSERT_LT(still, 10) << "the ball hangs at " << Height();
    before = Height();
  }
  EXPECT_GT(passed, 0);
  Touch(Input::Touch::Release, 0.5f);
  Run(0.5);
  const Vec3 inView = MainCamera::Instance()->Place().ToLocal(Ball().Place().Position());
  EXPECT_NEAR(inView.x, 0, 0.01) << "the ball must be in the middle of the view again";
}
INSTANTIATE_TEST_SUITE_P(Seed, FlickTest, testing::Values(2, 5, 16, 38, 53, 55));

TEST_F(LevelTest, AKeyTogglesAutomaticPlayForTestersOnly) {
  for (const auto& [isForStores, plays] : {std::pair(false, true), {true, true}, {false, false}, {true, false}}) {
    sdk::PlatformUtils::IsForStores = isForStores;
    Input::ReportKey('p');
    Run(2 * frame);
    EXPECT_EQ(AutoPlayer::Instance()->autoPlayActive, plays);
  }
  sdk::PlatformUtils::IsForStores = false;
}

}  // namespace
}  // namespace game
