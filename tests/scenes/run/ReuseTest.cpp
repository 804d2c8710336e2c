// One gameplay scene is used for level after level. A level must not differ from one in a new scene.
#include <gmock/gmock.h>

#include <set>
#include <stdexcept>
#include <utility>

#include "Level.h"
#include "base/Errors.h"
#include "base/Text.h"
#include "engine/platform/Clock.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/config/BallConfigs.h"
#include "game/common/config/MissionConfigs.h"
#include "game/common/config/ModeConfigs.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/widgets/TapGuard.h"
#include "game/run/ball/BallMotor.h"
#include "game/run/flow/GameplaySceneLifecycle.h"
#include "game/run/flow/SurvivesLevelChange.h"
#include "game/run/flow/VisualTransitionController.h"
#include "game/run/hud/GameplayHudController.h"
#include "game/run/hud/UI.h"
#include "game/run/lives/LifeSystemManager.h"
#include "game/run/missions/MissionsManager.h"
#include "game/run/tower/EndlessGenerator.h"
#include "game/run/tower/LevelManager.h"

namespace game {
namespace {

std::string Text(Vec3 v) { return Format("{:.2f} {:.2f} {:.2f}", v.x, v.y, v.z); }
std::string Text(Color c) { return Format("{:.2f} {:.2f} {:.2f} {:.2f}", c.r, c.g, c.b, c.a); }

std::string Describe(Component& one) {
  std::string line = one.LogName();
  std::erase_if(line, [](char c) { return c >= '0' && c <= '9'; });  // copies of a template have numbers
  if (!one.IsEnabled()) line += " off";
  if (const auto* place = dynamic_cast<Transform*>(&one)) {
    line += " at " + Text(place->LocalPosition()) + " turned " + Text(place->LocalRotation().ToEuler()) + " scaled " +
            Text(place->Scale());
  }
  if (const auto* label = dynamic_cast<Label*>(&one)) line += " \"" + label->Text() + "\" " + Text(label->Color());
  if (const auto* picture = dynamic_cast<Picture*>(&one)) {
    line += " " + Text(picture->Color()) + Format(" filled {:.2f}", picture->Fill());
  }
  if (const auto* group = dynamic_cast<Group*>(&one)) {
    line += Format(" alpha {:.2f} {} {}", group->Alpha(), group->IsInteractable(), group->BlocksTouches());
  }
  if (const auto* area = dynamic_cast<Rect*>(&one)) {
    line += Format(" position {:.1f} {:.1f}", area->Position().x, area->Position().y);
  }
  if (const auto* look = dynamic_cast<Renderer*>(&one); look && look->SharedMaterial()) {
    line += " " + look->SharedMaterial()->LogName();
    for (const char* name : {"_MidColor", "_ColorMain", "_SpecColor", "_TopColor", "_BottomColor"}) {
      if (look->SharedMaterial()->Has(name)) line += " " + Text(look->SharedMaterial()->Color(name));
    }
  }
  if (const auto* effect = dynamic_cast<Particles*>(&one)) line += effect->IsAlive() ? " flies" : "";
  if (const auto* body = dynamic_cast<Body*>(&one)) {
    line += Format(" kinematic {} collides {} gravity {}", body->IsKinematic(), body->DetectsCollisions(),
                   body->UsesGravity());
  }
  if (const auto* camera = dynamic_cast<Camera*>(&one)) line += Format(" sees {}", camera->FieldOfView());
  return line;
}

// Describes all awake components, in no order. Places that differ each time are left out: those of the bouncing ball,
// its splats, and the waving hand of the hint. A GuardedGroup is left out, too: it takes no taps in its first second,
// which is over in a reused scene.
std::multiset<std::string> DescribeScene() {
  std::multiset<std::string> all = {Format("time {}", Clock::TimeScale())};
  for (GameObject* top : Scenes::Active().TopObjects()) {
    for (const Ref<Component>& one : top->FindAllBelow<Component>()) {
      const std::string& name = one->Object().Name();
      const bool isOfBall = top->Name() == "Ball" || name.starts_with("Splat");
      const bool moves = (isOfBall && dynamic_cast<Transform*>(one.Get())) || name == "Hand";
      const bool isGuarded = dynamic_cast<GuardedGroup*>(one.Get()) != nullptr;
      if (one->IsAwake() && !moves && !isGuarded) all.insert(Describe(*one));
    }
  }
  return all;
}

struct Ending {
  const char* name;
  void (*play)();
  bool bossFollows = false;
};
class ReuseTest : public LevelTest, public testing::WithParamInterface<Ending> {
 public:
  ~ReuseTest() override { LevelChoice::Choose(LevelType::NORMAL); }

  static void PrepareLevel() {
    AutoPlayer::Instance()->autoPlayActive = false;
    const auto lifecycle = GameplaySceneLifecycle::Register(Scenes::Active());
    ASSERT_TRUE(lifecycle->CanReuse());
    lifecycle->Suspend();
    Run(1);
    Random::Shared() = Random(5);
    bool isReady = false;
    lifecycle->Prepare([&] { isReady = true; }, nullptr);
    RunUntil(2, [&] { return isReady; });
    Run(0.5);
  }
  static void Start() {
    GameManager::Instance()->OnPlayClicked();
    Run(0.1);
  }

  static void Win() {
    AutoPlayer::Instance()->autoPlayActive = true;
    RunUntil(90, [] { return Phase() == GamePhase::SUCCESS; });
    Run(2);
  }
  static void Fall() {
    Ball().Fail(false);
    Run(0.5);
  }
  static void LeaveInFever() {
    AutoPlayer::Instance()->autoPlayActive = true;
    RunUntil(20, [] { return Ball().IsInAnyBoost(); });
    Run(0.3);
    MainCamera::Instance()->Shake(3, 20, 1, ShakeType::Rotational, false);
    Run(0.1);
  }
  static void FallWithoutEnd() {
    const ConfigOverride<EndlessModeConfig> on{{.IsEnabled = true, .ColorSwitch = true}};
    EndlessGenerator::Instance()->Run();
    AutoPlayer::Instance()->autoPlayActive = true;
    RunUntil(60, [] { return Ball().currentPlatformId > 60; });
  }
  static void LoseALifeToABoss() {
    LevelChoice::Choose(LevelType::BOSS);
    PrepareLevel();
    EXPECT_EQ(LevelManager::CurrentType(), LevelType::BOSS);
    Start();
    LifeSystemManager::Instance()->UseLife(true);
    Run(0.1);
    EXPECT_LT(Clock::TimeScale(), 1) << "the hit must be shown in slow motion";
  }
};

TEST_P(ReuseTest, ALevelInAReusedSceneEqualsOneInANewScene) {
  Run(1);
  Start();
  GetParam().play();
  LevelChoice::Choose(GetParam().bossFollows ? LevelType::BOSS : LevelType::NORMAL);
  PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Set(1);
  PrepareLevel();
  const std::multiset<std::string> reused = DescribeScene();

  Random::Shared() = Random(5);
  Scenes::Load("MainScene");
  Loop::RunFrame(frame);
  RunUntil(2, [] { return static_cast<bool>(mc::Instance()); });
  Run(0.5);
  const std::multiset<std::string> fresh = DescribeScene();
  std::vector<std::string> left, missing;
  std::ranges::set_difference(reused, fresh, std::back_inserter(left));
  std::ranges::set_difference(fresh, reused, std::back_inserter(missing));
  EXPECT_THAT(left, testing::IsEmpty()) << "these objects are left over from the previous level";
  EXPECT_THAT(missing, testing::IsEmpty()) << "these objects of a new scene are missing";
}

INSTANTIATE_TEST_SUITE_P(After, ReuseTest,
                         testing::Values(Ending{"Win", ReuseTest::Win}, Ending{"Fall", ReuseTest::Fall},
                                         Ending{"Fever", ReuseTest::LeaveInFever},
                                         Ending{"Endless", ReuseTest::FallWithoutEnd},
                                         Ending{"Boss", ReuseTest::LoseALifeToABoss},
                                         Ending{"WinBeforeABoss", ReuseTest::Win, true}),
                         [](const auto& info) { return std::string(info.param.name); });

struct Listener : Component, SurvivesLevelChange {
  std::string name;
  LevelChangeOrder order = LevelChangeOrder::Others;
  std::vector<std::string>* heard = nullptr;

  LevelChangeOrder OrderAtLevelChange() const override { return order; }
  void SuspendForLevelTransition() override { heard->push_back(name + " suspends"); }
  void PrepareForNewLevel() override {
    const bool isBuilt = Base::Instance()->startPlatform && Base::Instance()->platforms.size() > 1;
    heard->push_back(name + (isBuilt ? " prepares in a tower" : " prepares"));
  }
  void ResumeAfterLevelTransition() override { heard->push_back(name + " resumes"); }
  void CompleteLevelPreparation() override { heard->push_back(name + " plays"); }
};

TEST_F(LevelTest, ListenersOfALevelChangeAreCalledInOrder) {
  std::vector<std::string> heard;
  const auto add = [&](const char* name, LevelChangeOrder order, bool isAwake) {
    GameObject& object = Scenes::Active().AddObject(name);
    Listener& listener = object.Add<Listener>();
    listener.name = name;
    listener.order = order;
    listener.heard = &heard;
    object.SetActive(isAwake);
  };
  add("race", LevelChangeOrder::Race, true);
  add("keys", LevelChangeOrder::ChestRoomKeys, false);
  add("missions", LevelChangeOrder::Missions, true);
  Run(0.5);
  ReuseTest::PrepareLevel();
  EXPECT_THAT(heard, testing::ElementsAre("race suspends", "missions suspends", "keys suspends",  //
                                          "missions prepares", "race prepares in a tower", "keys prepares in a tower",
                                          "missions resumes", "keys resumes", "race resumes",  //
                                          "missions plays", "race plays"));
}

TEST_F(LevelTest, AMissionThatIsOnlySelectedReplacesNoLevel) {
  const ConfigOverride on(KWZMissionConfig{.Mission = true});
  Run(0.5);
  MissionsManager& missions = *MissionsManager::Instance();
  missions.FetchMissions();
  missions.SelectMission(0);
  EXPECT_FALSE(missions.GeneratePreparedMissionLevel());
  EXPECT_EQ(LevelManager::CurrentType(), LevelType::NORMAL);
}

TEST_F(LevelTest, DelayedCallsOfTheBallEndWithItsLevel) {
  int calls = 0;
  CallAfter(mc::Instance(), Seconds(0.1), [&calls] { ++calls; });
  Ball().ResetForNewLevel();
  Ball().ResumeAfterLevelTransition();
  Run(0.3);
  EXPECT_EQ(calls, 0);
}

TEST_F(LevelTest, ABallFreedToMoveSidewaysFallsStraightInTheNextLevel) {
  Ball().m_rigidbody().SetMovesSideways(true);
  Ball().ResetForNewLevel();
  Ball().ResumeAfterLevelTransition();
  Ball().m_rigidbody().SetVelocity({5, -1, 0});
  const float before = Ball().Place().Position().x;
  Run(0.1);
  EXPECT_EQ(Ball().Place().Position().x, before);
}

TEST_F(LevelTest, ATunedDampingEndsWithItsConfiguration) {
  const auto atTheTopOfTheNextLevel = [] {
    Ball().ResetForNewLevel();
    Ball().ResumeAfterLevelTransition();
    return Ball().m_rigidbody().Damping();
  };
  const float own = atTheTopOfTheNextLevel();
  {
    const ConfigOverride tuned(KWGameplayTweaksConfig{.startDrag = 7, .finalDrag = 5, .IsNewDrag = true});
    EXPECT_EQ(atTheTopOfTheNextLevel(), 7);
  }
  EXPECT_EQ(atTheTopOfTheNextLevel(), own);
}

TEST_F(LevelTest, TheDampingDecreasesTowardTheFinish) {
  Base::Instance()->platforms.resize(5);
  Ball().startDrag = 2;
  Ball().finalDrag = 1;
  for (const auto& [ring, damping] : {std::pair(-1, 2.0f), {0, 2.0f}, {1, 1.75f}, {4, 1.0f}, {5, 1.0f}}) {
    Ball().currentPlatformId = ring;
    Ball().BallMotorSystem().RefreshDamping();
    EXPECT_FLOAT_EQ(Ball().m_rigidbody().Damping(), damping) << ring;
  }
}

TEST_F(LevelTest, ABodyFrozenTwiceMovesAgain) {
  Run(0.5);
  const Ref<Body> body = Scenes::Active().AddObject("Leaf").Add<Body>();
  const auto lifecycle = GameplaySceneLifecycle::Register(Scenes::Active());
  lifecycle->Prepare(nullptr, nullptr);
  body->SetKinematic(false);  // as its manager does
  lifecycle->Suspend();
  EXPECT_TRUE(body->IsKinematic());
  ReuseTest::PrepareLevel();
  EXPECT_FALSE(body->IsKinematic());
  EXPECT_TRUE(body->DetectsCollisions());
}

TEST_F(LevelTest, OnlyRunningLoopedParticlesContinueInTheNextLevel) {
  const auto add = [](GameObject& object, bool loops) {
    Particles& stream = object.Add<Particles>();
    stream.SetStyle({.lifetime = 5, .rate = 50, .loops = loops});
    return Ref<Particles>(stream);
  };
  GameObject& fountain = Scenes::Active().AddObject("Fountain");
  const Ref<Particles> once = add(fountain, false), haze = add(fountain.AddChild("Haze"), true);
  const Ref<Particles> stopped = add(Scenes::Active().AddObject("Stopped"), true);
  once->Play();
  stopped->Play();
  Run(0.5);
  stopped->Stop();
  ASSERT_TRUE(stopped->IsAlive()) << "some particles must still be in the air";
  ReuseTest::PrepareLevel();
  EXPECT_TRUE(haze->IsPlaying());
  EXPECT_FALSE(once->IsPlaying());
  EXPECT_FALSE(stopped->IsPlaying());
}

TEST_F(LevelTest, AFailedPreparationIsReportedAndLeavesTheSceneSuspended) {
  Run(0.5);
  const auto lifecycle = GameplaySceneLifecycle::Register(Scenes::Active());
  int ready = 0, failed = 0;
  const auto prepare = [&] { lifecycle->Prepare([&] { ++ready; }, [&](std::exception_ptr) { ++failed; }); };
  prepare();
  lifecycle->Suspend();
  Run(0.5);
  EXPECT_EQ(ready + failed, 0) << "no callback may come after the player has left the scene";

  prepare();
  const Subscription leaving = FSMManager::onGamePhaseChanged.Add([&](GamePhase, GamePhase phase) {
    if (phase == GamePhase::MAIN_MENU) lifecycle->Suspend();
  });
  Run(0.5);
  FSMManager::onGamePhaseChanged.Remove(leaving);
  EXPECT_EQ(ready + failed, 0) << "no callback may come if the player leaves as soon as the level is built";
  EXPECT_EQ(lifecycle->State(), LifecycleState::Suspended);

  const Subscription turning = VisualTransitionController::FadeIn.Add([&] { lifecycle->Suspend(); });
  prepare();
  Run(0.5);
  VisualTransitionController::FadeIn.Remove(turning);
  EXPECT_EQ(ready + failed, 0) << "no callback may come if the player leaves as soon as the level appears";

  lifecycle->Prepare([] { throw std::runtime_error("no way in"); }, [&](std::exception_ptr) { ++failed; });
  Run(0.5);
  EXPECT_EQ(std::exchange(failed, 0), 1);
  EXPECT_EQ(lifecycle->State(), LifecycleState::Suspended);
  EXPECT_FALSE(MainCamera::Instance()->GameplayCamera()->IsEnabled());

  prepare();
  Base::Instance()->startPlatform->Destroy();
  Run(0.5);
  EXPECT_EQ(ready, 0);
  EXPECT_EQ(failed, 1);
  EXPECT_EQ(lifecycle->State(), LifecycleState::Suspended);
  EXPECT_FALSE(lifecycle->CanReuse()) << "a scene without a start platform must be replaced by a new one";
}

struct Leaver : Component {  // runs `leave` once, when its ring is removed
  std::function<void()> leave;
  void OnDisabled() override {
    if (leave) std::exchange(leave, nullptr)();
  }
};

TEST_F(LevelTest, OnlyTheLatestPreparationBuildsALevel) {
  Run(0.5);
  const auto lifecycle = GameplaySceneLifecycle::Register(Scenes::Active());
  int built = 0, ready = 0;
  const Subscription building = Base::OnBaseInitialized.Add([&] { ++built; });
  const Subscription ending = FSMManager::onGamePhaseChanged.Add([&](GamePhase, GamePhase phase) {
    if (phase == GamePhase::END) lifecycle->Prepare([&] { ++ready; }, nullptr);
  });
  lifecycle->Prepare([] { ADD_FAILURE() << "a replaced preparation must not call back"; }, nullptr);
  Run(0.5);
  FSMManager::onGamePhaseChanged.Remove(ending);
  EXPECT_EQ(std::exchange(built, 0), 1);
  EXPECT_EQ(std::exchange(ready, 0), 1);

  Base::Instance()->platforms[1]->Add<Leaver>().leave = [&] { lifecycle->Suspend(); };
  lifecycle->Prepare([&] { ++ready; }, nullptr);
  Run(0.5);
  Base::OnBaseInitialized.Remove(building);
  EXPECT_EQ(built + ready, 0) << "the player left while the old level was being removed";
}

TEST_F(LevelTest, ALevelCanBePreparedWithoutAHudOrCallbacks) {
  Run(0.5);
  const ConfigOverride<EndlessModeConfig> offered{{.IsEnabled = true}};
  UI::Instance()->Hud()->Destroy();
  const auto lifecycle = GameplaySceneLifecycle::Register(Scenes::Active());
  lifecycle->Prepare(nullptr, nullptr);
  Run(0.5);
  EXPECT_EQ(lifecycle->State(), LifecycleState::Ready);
  EXPECT_TRUE(UI::Instance()->IsPreStartScreenAvailable());
}

TEST_F(LevelTest, ALevelWithoutItsCameraIsNotEntered) {
  Run(0.5);
  const auto lifecycle = GameplaySceneLifecycle::Register(Scenes::Active());
  MainCamera::Instance()->GameplayCamera()->Destroy();
  std::string reason;
  lifecycle->Prepare([] {}, [&](std::exception_ptr failure) { reason = base::Describe(failure); });
  Run(0.5);
  EXPECT_EQ(reason, "Gameplay spawn has no scene-local gameplay camera.");
}

}  // namespace
}  // namespace game
