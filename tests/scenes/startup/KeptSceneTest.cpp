// One level scene is loaded behind the home screen, and is used for level after level.
#include "engine/physics/Collider.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "game/common/config/Config.h"
#include "game/common/config/LevelConfigs.h"
#include "game/common/config/LookConfigs.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/home/startup/LoadingScreen.h"
#include "game/home/startup/Preload.h"
#include "game/island/SystemEventHandler.h"
#include "game/run/ball/mc.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/GameManager.h"
#include "game/run/flow/GameplaySceneLifecycle.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/navbarandclouds/NavBarManager.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/ThemeManager.h"
#include "scenes/Authored.h"
#include "sdk/facade/MorvikTevlaBehaviour.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

// The constructor loads the map and waits until a level is suspended behind it. From there Play
// brings that level to Ready and starts it, and GoHome returns to the map. The helpers look up the
// level scene anew at each call, because some tests unload or replace it.
class KeptScene : public KitTest {
 protected:
  static void SetUpTestSuite() { scenes::AddAll(); }

  KeptScene() {
    Scenes::Load("SagaMap");
    WaitUntil([] { return IsLevel(LifecycleState::Suspended); });
  }

  template <class Condition>
  static void WaitUntil(Condition condition) {
    // Gives up after 1000 frames of 0.01, which is 10 seconds of game time. A failed assertion
    // leaves just this helper, and the calling test goes on.
    for (int frames = 0; frames < 1000 && !condition(); ++frames) Loop::RunFrame(0.01);
    ASSERT_TRUE(condition());
  }
  // Returns the loaded level scene, or null if there is not exactly one.
  static Ref<Scene> Level() {
    Ref<Scene> found;
    for (Scene* scene : Scenes::Loaded()) {
      if (scene->Name() != "MainScene") continue;
      if (found) return nullptr;
      found = scene;
    }
    return found;
  }
  static bool IsLevel(LifecycleState state) {
    // Without exactly one level scene, Find is given null; the check for a missing lifecycle then
    // makes this false, so a wait simply continues.
    const Ref<GameplaySceneLifecycle> lifecycle = GameplaySceneLifecycle::Find(Level());
    return lifecycle && lifecycle->State() == state;
  }

  static void Play(int level) {
    SceneLoader::Instance()->currentSelectedLevel = level;
    SceneLoader::Instance()->OnPlayClicked();
    // The state alone is not enough, as the same scene serves one level after another; the number
    // shows that the requested level is the one that is ready.
    WaitUntil([level] { return IsLevel(LifecycleState::Ready) && Base::currentLevel() == level; });
    Run(0.5);
    GameManager::Instance()->OnPlayClicked();
    EXPECT_EQ(FSMManager::Instance()->CurrentPhase, GamePhase::GAME);
    EXPECT_FALSE(SceneLoader::Instance()->IsInHomeView());
  }
  static void GoHome() {
    SceneLoader::Instance()->LevelOver(true, false, false);
    Run(0.5);
    EXPECT_TRUE(SceneLoader::Instance()->IsInHomeView());
  }

  // Members are initialised before the constructor's body runs, so these overrides already hold
  // when it loads the map.
  const ConfigOverride<VTL_SceneTransitionConfig> keep_{
      {.sequentialLevelReload = true, .preserveGameplayScene = true, .instantGameplayEntry = true}};
  const ConfigOverride<KWZRemoteConfig> firstGroup_{{.SagaMapLevelGroupIndex = 0}};
  const ConfigOverride<VTL_DataDrivenLevelsConfig> levels_{{.isEnabled = true}};
};

TEST_F(KeptScene, IsReusedForEachLevel) {
  const Ref<Scene> loaded = Level();
  for (const int level : {0, 1, 5}) {
    Play(level);
    GoHome();
  }
  // Equal references mean that the scene was never replaced between the levels.
  EXPECT_EQ(Level(), loaded);
}

TEST_F(KeptScene, TheHomeScreenHasTheSkyOfTheNextLevel) {
  const ConfigOverride<ColorSchemesConfig> alongTheWay{{.colorSchemeIndex = 8}};
  const Material& sky = Material::Named("sky");
  const Color atStart = sky.Color("_TopColor");
  Play(0);
  // A boss theme gives the sky another colour, so that the return home has something to undo. The
  // ball is then moved to half the height of the finish to change the progress as well.
  ThemeManager::Instance()->SetColorTheme(ThemeManager::Instance()->GetColorThemeConfig()->BossThemes.front());
  Run(0.5);
  EXPECT_NE(sky.Color("_TopColor"), atStart);
  mc::Instance()->Place().SetPosition({0, Base::Instance()->finishCoordY / 2, 0});
  Run(0.01);
  EXPECT_GT(sky.Number("_LevelProgress"), 0.4);
  GoHome();
  EXPECT_EQ(sky.Color("_TopColor"), atStart);
  EXPECT_EQ(sky.Number("_LevelProgress"), 0);
}

// No level is preloaded, for example when a boss level waits at the start.
TEST_F(KeptScene, TheHomeScreenHasItsSkyBeforeAnyLevel) {
  Material& sky = Material::Named("sky");
  const Color ofLevel = sky.Color("_TopColor");
  const ConfigOverride notAhead(VTL_SceneTransitionConfig{});
  Scenes::Unload(*Level());
  Run(0.1);
  // Black is a marker: if the home screen did not set the sky itself, this colour would still be
  // there at the end.
  sky.SetColor("_TopColor", Color::Hex("000000"));
  Scenes::Load("SagaMap");
  Run(2);
  EXPECT_FALSE(Level());
  EXPECT_EQ(sky.Color("_TopColor"), ofLevel);
}

TEST_F(KeptScene, CanBeLeftWhileTheCloudsStillLeave) {
  // Leaves out instantGameplayEntry, which the fixture turns on, so that clouds cover the way into
  // the level.
  const ConfigOverride covered(VTL_SceneTransitionConfig{.sequentialLevelReload = true, .preserveGameplayScene = true});
  SceneLoader::Instance()->OnPlayClicked();
  WaitUntil([] { return IsLevel(LifecycleState::Ready); });
  EXPECT_EQ(NavBarManager::Instance()->currentCloudXPos, 0);
  SceneLoader::Instance()->LevelOver(true, false, false);
  WaitUntil([] { return SceneLoader::Instance()->IsInHomeView(); });

  EXPECT_EQ(NavBarManager::Instance()->currentCloudXPos, 0);  // the clouds have not left the map
  SceneLoader::Instance()->OnPlayClicked();
  // The click sets the position back to 1 at once, before any frame runs, and the clouds come in
  // again from there.
  EXPECT_EQ(NavBarManager::Instance()->currentCloudXPos, 1);
  WaitUntil([] { return IsLevel(LifecycleState::Ready); });
  EXPECT_EQ(NavBarManager::Instance()->currentCloudXPos, 0);
}

TEST_F(KeptScene, CanBeLeftBehindACloudThatStays) {
  Play(0);
  NavBarManager::Instance()->FadeToPlayStart();
  Run(1);
  // At 0 the clouds cover the view. Going home must still clear them, which the 1 at the end
  // shows.
  EXPECT_EQ(NavBarManager::Instance()->currentCloudXPos, 0);
  GoHome();
  Run(0.5);
  EXPECT_EQ(NavBarManager::Instance()->currentCloudXPos, 1);
}

TEST_F(KeptScene, TheHomeScreenIsReachedBeforeItsBar) {
  const ConfigOverride covered(VTL_SceneTransitionConfig{.sequentialLevelReload = true, .preserveGameplayScene = true});
  SceneLoader& flow = *SceneLoader::Instance();
  flow.barComesWithMap = false;
  Play(0);
  Run(1);
  flow.LevelOver(true, false, false);
  WaitUntil([&] { return flow.IsInHomeView(); });
  EXPECT_FALSE(flow.IsInLevel());
  int settled = 0;
  // The listener is added after the home view is reached but before the map has settled. The count
  // must be exactly 1: the second LevelOver may neither cancel the event nor raise it twice.
  flow.sagaMapShowed.Add([&settled] { ++settled; });
  flow.LevelOver(true, false, false);  // as after a double tap
  Run(1);
  EXPECT_EQ(settled, 1);
}

TEST_F(KeptScene, IsUnloadedWhenTheSecondModeOpensRightAfterTheReturnHome) {
  Play(0);
  SceneLoader& flow = *SceneLoader::Instance();
  // Opens the second mode from within the notification that the map is active, while the return
  // home is still in progress. The tower must win, and the kept level must go.
  flow.OnSagaMapActiveChanged.Add([&flow](bool isActive) {
    if (isActive) flow.LoadTowerScene();
  });
  flow.LevelOver(true, false, false);
  Run(3);
  EXPECT_TRUE(flow.IsInTower());
  EXPECT_FALSE(flow.IsInHomeView());
  EXPECT_FALSE(Level());
  EXPECT_EQ(NavBarManager::Instance()->currentCloudXPos, -1);
}

TEST_F(KeptScene, LevelOverDoesNotStopTheWayToTheSecondMode) {
  Play(0);
  SceneLoader& flow = *SceneLoader::Instance();
  flow.LoadTowerScene();
  Run(0.1);
  // This call comes 0.1 seconds into the transition and must have no effect. The same call further
  // down, made after the arrival in the tower, must lead home.
  flow.LevelOver(true, false, false);  // as after an advert that ended at the beginning of the transition
  Run(2);
  EXPECT_TRUE(flow.IsInTower());
  EXPECT_FALSE(flow.IsInputBlocked());
  EXPECT_EQ(NavBarManager::Instance()->currentCloudXPos, -1);
  flow.LevelOver(true, false, false);
  Run(2);
  EXPECT_TRUE(flow.IsInHomeView());
}

TEST_F(KeptScene, IsUnloadedWhenTheSecondModeOpensBeforeTheCloudsArrive) {
  const ConfigOverride covered(VTL_SceneTransitionConfig{.sequentialLevelReload = true, .preserveGameplayScene = true});
  Play(0);
  SceneLoader& flow = *SceneLoader::Instance();
  flow.LevelOver(true, false, false);
  Run(0.1);
  // The return home is just 0.1 seconds old here, so the way to the tower replaces a transition
  // that is still under way.
  flow.LoadTowerScene();
  Run(3);
  EXPECT_TRUE(flow.IsInTower());
  EXPECT_FALSE(Level());
  EXPECT_EQ(NavBarManager::Instance()->currentCloudXPos, -1);
}

TEST_F(KeptScene, IsReloadedWhenItsStartPlatformIsBroken) {
  Play(0);
  GoHome();
  const Ref<Scene> broken = Level();
  for (const Ref<Collider>& ground : Base::Instance()->startPlatform->FindAllBelow<Collider>()) {
    // A trigger no longer holds the ball up, which makes the platform useless as a start.
    ground->SetTrigger(true);
  }
  Play(1);
  // The reference turns null when its scene is destroyed, so this proves that level 1 was played
  // in a new scene.
  EXPECT_FALSE(broken);
}

// The tuning arrives late when the player is first asked for consent.
TEST_F(KeptScene, TheHomeScreenUsesTuningThatArrivesLate) {
  // The second mode must be missing at first, otherwise finding it at the end would prove nothing.
  EXPECT_FALSE(First<SystemEventHandler>());
  GameObject& services = AddObject("Services");
  services.KeepBetweenScenes();
  services.Add<RemoteConfigsLoader>();
  SceneLoad map = Scenes::Load("SagaMap");
  // Holding the load keeps the map from finishing while the services start and deliver the tuning.
  // Releasing it earlier would test the ordinary order instead.
  map.Hold();
  Run(1);
  sdk::MorvikTevlaBehaviour::Start();
  Run(1);
  map.Release();
  WaitUntil([&] { return map.Result(); });
  EXPECT_TRUE(First<SystemEventHandler>()) << "the map must contain the second mode";
  sdk::MorvikTevlaBehaviour::Stop();
}

TEST_F(KeptScene, StaysCoveredWhenTheGameRestartsWhileLoading) {
  const Ref<GameObject> services = AddObject("Services");
  services->KeepBetweenScenes();
  services->Add<RemoteConfigsLoader>();
  Scenes::Load("Preload");
  WaitUntil([] { return First<LoadingScreen>(); });
  const Ref<LoadingScreen> first = First<LoadingScreen>();
  // These two events report that loading is done. The restart follows before another frame runs,
  // so the first screen is replaced just as it could begin to uncover the game.
  Preload::OnFinishPreloading.Raise();
  SceneLoader::GameplayPrewarmFinished.Raise();
  Scenes::Load("Preload");
  Run(1);
  // The old screen must be gone and a new one present, with the world hidden throughout the
  // change.
  EXPECT_FALSE(first);
  EXPECT_TRUE(First<LoadingScreen>());
  EXPECT_TRUE(Graphics::IsWorldHidden());
}

}  // namespace
}  // namespace game
