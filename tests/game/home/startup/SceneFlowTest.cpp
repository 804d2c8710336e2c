// The changes between home screen and levels. The scenes are nearly empty.
#include <stdexcept>
#include <utility>

#include "engine/input/Input.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Window.h"
#include "engine/render/Graphics.h"
#include "engine/ui/Picture.h"
#include "game/common/config/Config.h"
#include "game/common/config/LevelConfigs.h"
#include "game/common/config/MapConfigs.h"
#include "game/common/config/MasterConfigs.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/config/WorldConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/greetings/SagaMapStartupEvents.h"
#include "game/home/leagues/LeaguesManager.h"
#include "game/home/startup/LoadingScreen.h"
#include "game/home/startup/Preload.h"
#include "game/home/tabs/LegacyUIOpener.h"
#include "game/levels/LevelScriptableObject.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/popups/PopupManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/flow/GameManager.h"
#include "game/run/flow/IWorldMap.h"
#include "game/run/flow/LegacyUIModifier.h"
#include "game/run/flow/LevelBreak.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/flow/VisualTransitionController.h"
#include "game/run/navbarandclouds/NavBarManager.h"
#include "game/run/tower/AutoPlayer.h"
#include "sdk/facade/MorvikTevlaBehaviour.h"
#include "tests/game/common/helpers/KitTest.h"
#include "tests/game/run/adverts/AdNetwork.h"

namespace game {
namespace {

// Starts the SDK, as the start screen does.
struct StartedSdk {
  StartedSdk() { sdk::MorvikTevlaBehaviour::Start(); }
  ~StartedSdk() { sdk::MorvikTevlaBehaviour::Stop(); }
};

class SceneFlow : public KitTest {
 protected:
  static void SetUpTestSuite() {
    Scenes list;
    list.Add("SagaMap", [](Scene& scene) -> Routine {
      if (std::exchange(mapFails, false)) throw std::runtime_error("no map");
      GameObject& object = scene.AddObject("Scene loader");
      object.Add<VisualTransitionController>();
      object.Add<SceneLoader>().sagaMapParent = scene.AddObject("Map");
      co_return;
    });
    list.Add("NavBar", [](Scene&) -> Routine { co_return; });
    list.Add("Preload", [](Scene&) -> Routine {
      throw std::runtime_error("no start screen");
      co_return;
    });
    list.Add("MainScene", [](Scene& scene) -> Routine {
      if (levelTakes > 0) co_await Seconds(std::exchange(levelTakes, 0.0f));
      if (std::exchange(levelFails, false)) throw std::runtime_error("no level");
      GameObject& managers = scene.AddObject("Managers");
      managers.Add<GameManager>();
      managers.Add<LegacyUIModifier>();
      co_return;
    });
  }

  inline static bool levelFails = false, mapFails = false;  // make the next load fail
  inline static float levelTakes = 0;

  static void Open() {
    Scenes::Load("SagaMap");
    Run(1);
  }
  static SceneLoader& Flow() { return *SceneLoader::Instance(); }
  static std::string Where() { return Scenes::Active().Name() + (Flow().IsInHomeView() ? " with map" : ""); }
  static auto LoadedLevels() {
    return std::ranges::count(Scenes::Loaded(), std::string("MainScene"), [](Scene* scene) { return scene->Name(); });
  }
};

TEST_F(SceneFlow, TheFirstLevelsStartWithoutTheMap) {
  const ConfigOverride config(VTL_SkipSagaMapOnFirstLevels{.isEnabled = true, .levelCount = 3});
  Open();
  EXPECT_EQ(Where(), "SagaMap with map") << "without the start screen, the map opens first";
  const StartedSdk sdk;
  for (const auto& [level, where] : {std::pair(2, "MainScene"), std::pair(3, "SagaMap with map")}) {
    Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, level);
    Open();
    EXPECT_EQ(Where(), where) << level;
  }
}

TEST_F(SceneFlow, WithoutAMapTheFirstLevelOpensDirectly) {
  const ConfigOverride noMap(KWZRemoteConfig{.SagaMap = false});
  Scenes::Load("SagaMap");
  Run(0.2);
  EXPECT_EQ(Where(), "MainScene");
}

TEST_F(SceneFlow, AnUnfinishedLessonOpensTheSecondModeAtTheStartIfItIsEnabled) {
  Scenes list;
  list.Add("Own bar", [](Scene&) -> Routine { co_return; });
  list.Add("Island", [](Scene&) -> Routine { co_return; });
  AddObject("Haptics").Add<HapticController>();
  TapticManager::SetHapticsEnabled(true);
  PlayerInfo::Instance().attackTutorial = "attack_2";
  int felt = 0;
  const Subscription played = HapticController::Played.Add([&felt](HapticPreset) { ++felt; });
  for (const bool isOn : {false, true}) {
    const ConfigOverride mode(VortelMasterConfig{.IsMasterEnabled = isOn});
    SceneLoader& flow = AddObject("Scene loader").Add<SceneLoader>();
    flow.navBarScene = "Own bar";
    flow.towerSceneName = "Island";
    Run(0.5);
    EXPECT_EQ(flow.IsInTower(), isOn);
    EXPECT_EQ(felt, isOn ? 1 : 0) << "the mode must open with the same haptics as from the map";
    flow.Object().Destroy();
    Run(0.1);
  }
  HapticController::Played.Remove(played);
  PlayerInfo::Instance().attackTutorial.clear();
}

TEST_F(SceneFlow, TheLoadingScreenOpensAGrowingWindowOntoTheFirstScene) {
  Scenes list;
  list.Add("Own bar", [](Scene&) -> Routine { co_return; });
  GameObject& object = AddObject("Loading");
  LoadingScreen& loading = object.Add<LoadingScreen>();
  loading.doMask = true;
  const Ref<GameObject> window = object.AddChild("Window");
  loading.maskPanel = window;
  loading.mask = window->Place();
  loading.nonMaskPanel = object.AddChild("Panel");
  Run(0.1);
  EXPECT_FALSE(window->IsActive());
  Preload::OnFinishPreloading.Raise();
  AddObject("Scene loader").Add<SceneLoader>().navBarScene = "Own bar";
  Run(1);
  EXPECT_FALSE(window->IsActive());
  Run(0.8);
  ASSERT_TRUE(window);
  EXPECT_TRUE(window->IsActive());
  EXPECT_FALSE(loading.nonMaskPanel->IsActive());
  EXPECT_GT(window->Place().Scale().x, 0);
  EXPECT_LT(window->Place().Scale().x, 1);
  Run(1);
  EXPECT_FALSE(window) << "the window must be destroyed when it is fully open";
}

TEST_F(SceneFlow, OnlyAnEnabledLoadingScreenSurvivesASceneChange) {
  for (const bool waits : {false, true}) {
    Open();
    const Ref<GameObject> object = AddObject("Loading");
    object->SetActive(false);
    object->Add<LoadingScreen>().SetEnabled(waits);
    object->SetActive(true);
    Scenes::Load("NavBar");
    Run(0.1);
    EXPECT_EQ(static_cast<bool>(object), waits);
  }
}

TEST_F(SceneFlow, ALevelIsLoadedLaterIfLoadingItAheadFailed) {
  const ConfigOverride keep(VTL_SceneTransitionConfig{.preserveGameplayScene = true, .instantGameplayEntry = true});
  levelFails = true;
  Open();
  EXPECT_FALSE(levelFails);
  Flow().OnPlayClicked();
  Run(1);
  EXPECT_EQ(Where(), "MainScene");
}

TEST_F(SceneFlow, ALateFailureOfALevelLoadedAheadDoesNotBlockTheNext) {
  const ConfigOverride keep(VTL_SceneTransitionConfig{.preserveGameplayScene = true, .instantGameplayEntry = true});
  levelFails = true;
  levelTakes = 6;
  Open();
  Run(6);
  EXPECT_FALSE(levelFails);
  Flow().OnPlayClicked();
  Run(1);
  EXPECT_EQ(Where(), "MainScene");
  EXPECT_EQ(LoadedLevels(), 1);
}

TEST_F(SceneFlow, ALevelLoadedAheadTooLateIsReplacedByTheChosenOne) {
  const ConfigOverride keep(VTL_SceneTransitionConfig{.preserveGameplayScene = true, .instantGameplayEntry = true});
  levelTakes = 20;
  Open();
  Run(8.5);
  Flow().OnPlayClicked();
  Run(2);
  EXPECT_EQ(Where(), "MainScene");
  EXPECT_EQ(LoadedLevels(), 1);
  EXPECT_FALSE(SceneLoader::IsGameplayPrewarming());
}

TEST_F(SceneFlow, ALevelWithADisabledEntryComponentCanBeLeft) {
  Scenes list;
  list.Add("Own level", [](Scene& scene) -> Routine {
    scene.AddObject("Entry").Add<LegacyUIModifier>().SetEnabled(false);  // the test calls its functions directly
    co_return;
  });
  Open();
  Flow().gamePlayScene = "Own level";
  Flow().OnPlayClicked();
  Run(1);
  Scenes::Loaded().back()->TopObjects().front()->Get<LegacyUIModifier>()->CheckForSagaMap();
  EXPECT_EQ(Where(), "Own level");
  Flow().LevelOver(true, false, false);
  Run(1);
  EXPECT_EQ(Where(), "SagaMap with map");
}

TEST_F(SceneFlow, TheWayHomeWaitsForASubscriberOfFadeOut) {
  Open();
  Flow().OnPlayClicked();
  Run(1);
  First<VisualTransitionController>()->SetEnabled(false);
  Flow().LevelOver(true, false, false);
  EXPECT_EQ(Where(), "MainScene") << "the scene must stay until a subscriber continues the change";
  std::function<void()> kept;
  const Subscription hearing =
      VisualTransitionController::FadeOut.Add([&kept](std::function<void()> call) { kept = call; });
  Flow().LevelOver(true, false, false);
  Run(0.5);
  VisualTransitionController::FadeOut.Remove(hearing);
  ASSERT_TRUE(kept);
  kept();
  Run(1);
  EXPECT_EQ(Where(), "SagaMap with map");
}

TEST_F(SceneFlow, TwoTransitionControllersLoadOnlyOneLevel) {
  Open();
  Flow().OnPlayClicked();
  Run(1);
  AddObject("Another").Add<VisualTransitionController>();
  Flow().LevelOver(false, false, false);
  Run(1);
  EXPECT_EQ(Where(), "MainScene");
  EXPECT_EQ(LoadedLevels(), 1);
}

TEST_F(SceneFlow, AFailedRestartIsReportedAndKeepsTheMap) {
  Open();
  const SceneLoad load = Flow().ReloadGame("test");
  Run(1);
  EXPECT_TRUE(load.HasFailed());
  EXPECT_EQ(Where(), "SagaMap with map");
  Flow().OnPlayClicked();
  Run(1);
  EXPECT_EQ(Where(), "MainScene");
}

TEST_F(SceneFlow, AFailedSceneChangeReturnsToAWorkingMap) {
  Open();
  const Ref<PopupManager> popups = AddObject("Popups").Add<PopupManager>();
  popups->Object().KeepBetweenScenes();
  int shown = 0;
  Flow().sagaMapShowed.Add([&shown] { ++shown; });
  const auto expectMap = [&](const char* way, int times) {
    Run(1);
    EXPECT_EQ(Where(), "SagaMap with map") << way;
    EXPECT_FALSE(popups->IsSuspended()) << way;
    EXPECT_EQ(shown, times) << way;
  };
  Flow().LoadTowerScene();  // the scene does not exist
  expectMap("into the second mode", 1);
  levelFails = true;
  Flow().OnPlayClicked();
  expectMap("into a level", 2);

  Flow().OnPlayClicked();
  Run(1);
  EXPECT_EQ(Where(), "MainScene");
  for (const bool waits : {false, true}) {
    const ConfigOverride sequence(VTL_SceneTransitionConfig{.sequentialLevelReload = waits});
    levelFails = true;
    Flow().LevelOver(false, false, false);
    expectMap("to the next level", waits ? 4 : 3);
    Flow().OnPlayClicked();
    Run(1);
    EXPECT_EQ(Where(), "MainScene");
  }
}

TEST_F(SceneFlow, ARequestFromTheMapIsHandledOnce) {
  Open();
  Flow().shouldAutoOpenLeagueTab = Flow().shouldAutoOpenLeagueInfoTab = true;
  AddObject("Entry").Add<LegacyUIOpener>();
  Run(0.1);
  EXPECT_FALSE(Flow().HasRequests());
  EXPECT_TRUE(Flow().screenLeadsHome);
}

TEST_F(SceneFlow, TheLeagueOpensAtOnceInAKeptLevelAndLaterInANewOne) {
  Open();
  int opened = 0;
  AddObject("Leagues").Add<LeaguesManager>().OnOpenLeagueTab.Add([&opened] { ++opened; });
  LegacyUIOpener& entry = AddObject("Entry").Add<LegacyUIOpener>();
  Flow().shouldAutoOpenLeagueTab = true;
  entry.OpenLeagueTab();
  EXPECT_EQ(opened, 1) << "the player has not left the level, so the tab opens at once";
  EXPECT_FALSE(Flow().HasRequests());
  Run(0.1);
  const struct {
    bool cold, leaves;
    int atOnce, later;
  } cases[] = {{true, false, 0, 1}, {true, true, 0, 0}, {false, false, 1, 1}};
  for (const auto& [cold, leaves, atOnce, later] : cases) {
    opened = 0;
    Flow().shouldAutoOpenLeagueTab = true;
    entry.CompleteGameplayEntry(cold);
    Run(0.2);
    EXPECT_EQ(opened, atOnce) << cold << leaves;
    if (leaves) entry.SuspendForLevelTransition();
    Run(0.2);
    EXPECT_EQ(opened, later) << cold << leaves;
  }
}

TEST_F(SceneFlow, ARequestFromTheMapWaitsUntilTheLevelIsShown) {
  const ConfigOverride keep(VTL_SceneTransitionConfig{.preserveGameplayScene = true, .instantGameplayEntry = true});
  levelTakes = 3;
  Open();
  ASSERT_TRUE(SceneLoader::IsGameplayPrewarming());
  Flow().rvOnGameplayScene = true;
  LegacyUIOpener& entry = AddObject("Entry").Add<LegacyUIOpener>();
  Run(0.1);
  EXPECT_TRUE(Flow().rvOnGameplayScene);
  entry.CompleteLevelPreparation();
  EXPECT_FALSE(Flow().rvOnGameplayScene);
}

TEST_F(SceneFlow, LeavingALevelImmediatelyCancelsItsVideo) {
  Clock::BeginFrame(31);  // the SDK shows no advert earlier
  auto provider = std::make_unique<AdNetwork>();
  const AdNetwork& network = *provider;
  sdk::MorvikAds::Initialize(std::move(provider), true);
  AddObject("Popups").Add<PopupManager>().Object().KeepBetweenScenes();
  AddObject("Adverts").Add<VortelAdsManager>().Object().KeepBetweenScenes();
  Open();
  First<VisualTransitionController>()->SetEnabled(false);
  std::function<void()> wayOut;  // called later by the test
  const Subscription hearing =
      VisualTransitionController::FadeOut.Add([&wayOut](std::function<void()> call) { wayOut = call; });
  Flow().OnPlayClicked();
  Run(1);
  LegacyUIOpener& entry = Scenes::Active().AddObject("Entry").Add<LegacyUIOpener>();
  Run(0.1);
  for (const bool leaves : {false, true}) {
    Flow().rvOnGameplayScene = true;
    entry.CompleteGameplayEntry(false);
    Run(0.2);
    if (leaves) Flow().LevelOver(true, false, false);
    Run(0.5);
    EXPECT_EQ(network.shown.size(), 1u) << leaves;
    if (!leaves) network.shown.front()(true);
  }
  VisualTransitionController::FadeOut.Remove(hearing);
  sdk::MorvikAds::Close();
}

TEST_F(SceneFlow, TheAutoplayKeyDoesNothingOnTheHomeScreen) {
  Open();
  const AutoPlayer& player = AddObject("Player").Add<AutoPlayer>();
  for (const bool isInLevel : {false, true}) {
    if (isInLevel) Flow().OnPlayClicked();
    Run(1);
    Input::ReportKey('p');
    Run(0.02);
    EXPECT_EQ(player.autoPlayActive, isInLevel);
  }
}

TEST_F(SceneFlow, ACancelledSceneChangeHasNoLaterEffect) {
  const ConfigOverride plain(VTL_SceneTransitionConfig{});
  for (int frames = 14; frames < 26; ++frames) {
    Open();
    Flow().LoadTowerScene();  // the scene does not exist, so the flow would return to the map
    for (int i = 0; i < frames; ++i) Loop::RunFrame(1.0 / 60);
    Flow().OnPlayClicked();
    Run(1);
    EXPECT_EQ(Where(), "MainScene") << frames;
  }
}

TEST_F(SceneFlow, TheOldMapStaysWhenItsReloadFails) {
  Open();
  mapFails = SceneLoader::playsAtOnce = true;
  Flow().ReloadSagaMap(true);
  Run(1);
  EXPECT_FALSE(SceneLoader::playsAtOnce);
  Flow().OnPlayClicked();
  Run(1);
  EXPECT_EQ(Where(), "MainScene");
  Flow().LevelOver(true, false, false);
  Run(1);
  EXPECT_EQ(Where(), "SagaMap with map");
}

TEST_F(SceneFlow, AFadeCoversTheWayIntoALevelAndDisappears) {
  Open();
  const Ref<Picture> cover = Scenes::Active().AddObject("Cover").Add<Picture>();
  cover->SetColor({0, 0, 0, 0});
  Flow().fadeOut = cover;
  Flow().OnPlayClicked();
  float most = 0;
  for (int frame = 0; frame < 60; ++frame) {
    Run(1.0 / 60);
    most = std::max(most, cover->Color().a);
  }
  EXPECT_FLOAT_EQ(most, 1);
  EXPECT_EQ(Where(), "MainScene");
  EXPECT_FALSE(cover->Object().IsActive());
}

TEST_F(SceneFlow, AFadeTakesItsTimeWithoutACover) {
  Open();
  const Playback fade = Flow().TweenFade(1, 0.3f);
  Run(0.2);
  EXPECT_TRUE(fade.IsPlaying());
  Run(0.2);
  EXPECT_FALSE(fade.IsPlaying());
}

TEST_F(SceneFlow, TheCoverFadesOutOnTheWayToTheSecondMode) {
  Open();
  const Ref<Picture> cover = Scenes::Active().AddObject("Cover").Add<Picture>();
  Flow().fadeOut = cover;
  Flow().TweenFade(1, 0);
  Flow().LoadTowerScene();
  Run(0.29);
  EXPECT_LT(cover->Color().a, 0.1f);
}

TEST_F(SceneFlow, LeavingALevelDissolvesThePictureAlsoWithAFadeCover) {
  Window::Open("Flow", 90, 160, true);
  Graphics::Open();
  Open();
  Flow().fadeOut = Scenes::Active().AddObject("Cover").Add<Picture>();
  Flow().OnPlayClicked();
  Run(1);
  for (const bool toMap : {false, true}) {
    Flow().LevelOver(toMap, false, false);
    EXPECT_TRUE(Graphics::IsDissolving());
    Run(1);
    EXPECT_FALSE(Graphics::IsDissolving()) << Where();
  }
  Loop::Quit();
  Graphics::Close();
  Window::Close();
}

TEST_F(SceneFlow, ALevelThatStartsAutomaticallyIsCoveredImmediately) {
  Open();
  const Ref<Picture> cover = Scenes::Active().AddObject("Cover").Add<Picture>();
  cover->SetColor({0, 0, 0, 0});
  Flow().fadeOut = cover;
  Flow().AutoLoadLevelOnStart();
  EXPECT_FLOAT_EQ(cover->Color().a, 1);
  Run(1);
  EXPECT_EQ(Where(), "MainScene");
  EXPECT_FALSE(cover->Object().IsActive());
}

TEST_F(SceneFlow, AGivenLevelReplacesAWaitingBossLevel) {
  Open();
  LevelChoice::Choose(LevelType::BOSS);
  const LevelScriptableObject level;
  Flow().LoadLevelSpecific(level);
  EXPECT_EQ(LevelChoice::Type(), LevelType::NORMAL);
  LevelChoice::Specific = nullptr;
}

struct Greeting : SagaMapStartupEventBase {
  int count = 0;
  bool ShouldTrigger() override { return true; }
  Routine Trigger() override {
    ++count;
    co_return;
  }
};

TEST_F(SceneFlow, AMissingPopupLeavesItsTurnToTheNextGreeting) {
  const ConfigOverride survey(VTL_SurveyPopup{.enabled = true, .levelThreshold = 0});
  Open();
  GameObject& greetings = Scenes::Active().AddObject("Greetings");
  Greeting& next = greetings.Add<Greeting>();
  SagaMapStartupEventsRunner& runner = greetings.Add<SagaMapStartupEventsRunner>();
  runner.events = {greetings.Add<ShowSurveyPopupSagaMapStartupEvent>(), next};
  LevelBreak::atHome = {{LevelBreak::Screen::SecondMode, 0, NavBarManager::IsMasterNew},
                        {LevelBreak::Screen::Greeting, LevelBreak::Ever}};
  Run(0.1);
  Flow().OnSagaMapActiveChanged.Raise(true);
  EXPECT_EQ(next.count, 1);

  LevelBreak::End();
  const ConfigOverride newMode(VortelMasterConfig{.IsMasterEnabled = true, .masterUnlockLevel = 0});
  Flow().OnSagaMapActiveChanged.Raise(true);
  EXPECT_EQ(next.count, 1) << "the map introduces the second mode first, so other greetings must wait";
  LevelBreak::atHome.clear();
}

TEST_F(SceneFlow, AGreetingThatMustWaitKeepsItsOnlyChance) {
  struct Survey : SagaMapStartupEventBase {
    int asked = 0, shown = 0;
    bool ShouldTrigger() override { return asked++ == 0; }
    Routine Trigger() override {
      ++shown;
      co_return;
    }
  };
  Open();
  GameObject& greetings = Scenes::Active().AddObject("Greetings");
  Survey& survey = greetings.Add<Survey>();
  SagaMapStartupEventsRunner& runner = greetings.Add<SagaMapStartupEventsRunner>();
  runner.events = {survey};
  LevelBreak::atHome = {{LevelBreak::Screen::SecondMode, 0, NavBarManager::IsMasterNew},
                        {LevelBreak::Screen::Greeting, LevelBreak::Ever}};
  Run(0.1);
  {
    const ConfigOverride newMode(VortelMasterConfig{.IsMasterEnabled = true, .masterUnlockLevel = 0});
    Flow().OnSagaMapActiveChanged.Raise(true);  // another greeting than the map's own
  }
  Flow().OnSagaMapActiveChanged.Raise(true);
  EXPECT_EQ(std::pair(survey.asked, survey.shown), std::pair(1, 1));
  LevelBreak::atHome.clear();
}

TEST_F(SceneFlow, TheWorldIsTheHomeScreenOnlyIfItExists) {
  const ConfigOverride world(VortelWorldMapConfig{.IsWorldMapEnabled = true});
  Open();
  EXPECT_EQ(Where(), "SagaMap with map");

  const Ref<GameObject> earth = Scenes::Active().AddObject("World");
  Flow().worldMap = earth;
  Flow().OnPlayClicked();
  Run(1);
  EXPECT_FALSE(earth->IsActive());
  const LevelScriptableObject level;
  Flow().SetSpecificLevelObject(&level);
  Flow().LevelOver(true, false, false);
  Run(1);
  EXPECT_EQ(Where(), "SagaMap");
  EXPECT_TRUE(earth->IsActive());
  EXPECT_FALSE(Flow().SpecificLevelObject()) << "otherwise PLAY would start the same level again";
}

struct World : IWorldMap {
  std::vector<float> levels;  // how much of each level was completed
  int homes = 0;              // how often the home screen was shown
  void ShowHome() override { ++homes; }
  bool IsHomeVisible() const override { return true; }
  void TakeInForgottenWin() override {}
  void StoreLoss(float) override {}
  void LeaveLevel() override {}
  void SetMainViewProgress(float percentage) override { levels.push_back(percentage); }
  void ShowWorldMapView() override {}
  bool IsWorldMap() const override { return false; }
  std::optional<PlayedCountry> CountryOfLevel() const override { return {}; }
  float GetActualProgress(float) const override { return 0; }
  bool IsQuestBeingPlayedNow() const override { return false; }
  bool IsQuestCompleted() const override { return false; }
  void LeaveQuestIfExpired() override {}
};

TEST_F(SceneFlow, TheCountryGetsTheLevelsProgressWithoutCloudTransition) {
  const ConfigOverride config(VortelWorldMapConfig{.IsWorldMapEnabled = true, .worldMapUnlockLevel = 2});
  Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 5);
  Open();
  const World& world = Scenes::Active().AddObject("Country").Add<World>();
  Flow().worldMap = Scenes::Active().AddObject("World");
  for (const std::optional<float> lostProgress : {std::optional<float>(), std::optional(40.0f)}) {
    Flow().OnPlayClicked();
    Run(1);
    Flow().LevelOver(true, false, false, lostProgress);
    Run(1);
  }
  EXPECT_THAT(world.levels, testing::ElementsAre(100, 40));

  const int homes = world.homes;
  Flow().LevelOver(true, false, true);
  Run(1);
  EXPECT_EQ(world.homes, homes + 1) << "returning from the map of the world must also report the home screen";
}

TEST_F(SceneFlow, AnAcceptedBossLevelComesNextOrIsOfferedAgain) {
  const StartedSdk sdk;
  Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 5);
  PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Set(5);
  LevelChoice::Choose(LevelType::BOSS);
  LevelChoice::AnswerOffer();
  {
    const ConfigOverride noMap(VTL_SkipSagaMapOnFirstLevels{.isEnabled = true, .levelCount = 9});
    Open();
    EXPECT_EQ(Where(), "MainScene");
    EXPECT_EQ(LevelChoice::Type(), LevelType::BOSS);
  }
  Open();
  Flow().UnSelectBonusLevel();  // as the map does when it moves to the newest level
  Flow().AutoLoadCurrentLevel();
  Run(1);
  EXPECT_EQ(LevelChoice::Type(), LevelType::BOSS);

  Open();
  Flow().currentSelectedLevel = 2;
  Flow().OnPlayClicked();
  Run(1);
  EXPECT_EQ(LevelChoice::Type(), LevelType::NORMAL) << "the player has selected an older level, which must come first";
  PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Set(5);
  EXPECT_FALSE(LevelChoice::IsOfferAnswered());

  Open();
  Flow().SelectedBossLevel();
  Flow().SelectedBonusLevel();
  EXPECT_EQ(LevelChoice::Type(), LevelType::NORMAL) << "the type must change only when the player starts the level";
  Flow().OnPlayClicked();
  EXPECT_EQ(LevelChoice::Type(), LevelType::ASRM);
  LevelChoice::Choose(LevelType::NORMAL);
}

TEST_F(SceneFlow, ThePlayButtonDropsARequestedMission) {
  Open();
  LevelChoice::RequestMission();  // a completed quest has led home before the mission began again
  Flow().OnPlayClicked();
  EXPECT_EQ(LevelChoice::Mission(), MissionChoice::None);
}

TEST_F(SceneFlow, TheMapTakesOverLevelsReachedWithoutIt) {
  PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Set(7);
  Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 5);
  Open();
  EXPECT_EQ(Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL), 7);
  EXPECT_EQ(Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_OPENNED_CHEST), 7);
}

TEST_F(SceneFlow, TheNextLevelCanBeRequestedFromTheHomeScreen) {
  Open();
  Flow().LevelOver(false, false, false);
  Run(1);
  EXPECT_EQ(Where(), "MainScene");
  EXPECT_TRUE(Flow().IsInLevel());
}

TEST_F(SceneFlow, ALevelStartedBeforeTheBarReturnsHidesTheMap) {
  Open();
  Flow().OnPlayClicked();
  Run(1);
  Flow().FadeToSagaMapOver({});
  Run(0.1);
  EXPECT_EQ(Where(), "SagaMap with map");
  Flow().LevelOver(false, false, false);
  Run(1);
  EXPECT_EQ(Where(), "MainScene");
}

TEST_F(SceneFlow, RepeatedTapsOpenOneLevelAndTheMapDoesNotInterruptIt) {
  Open();
  int shown = 0;
  Flow().sagaMapShowed.Add([&shown] { ++shown; });
  for (int i = 0; i < 2; ++i) Flow().OnPlayClicked();
  Run(1);
  EXPECT_EQ(Where(), "MainScene");
  EXPECT_EQ(LoadedLevels(), 1);

  Flow().LevelOver(true, false, false);
  Run(0.1);
  EXPECT_EQ(Where(), "SagaMap with map");
  Flow().OnPlayClicked();
  Run(1);
  EXPECT_EQ(Where(), "MainScene");
  EXPECT_EQ(LoadedLevels(), 1);
  EXPECT_EQ(shown, 0) << "the map must not show a greeting when the player has already left it";

  Flow().LevelOver(true, false, false);
  Run(1);
  EXPECT_EQ(shown, 1);
  EXPECT_EQ(LoadedLevels(), 0);
}

TEST_F(SceneFlow, TheMapReportsItsArrivalOncePerReturn) {
  Open();
  int active = 0, settled = 0;
  Flow().OnSagaMapActiveChanged.Add([&active](bool isActive) { active += isActive; });
  Flow().sagaMapShowed.Add([&settled] { ++settled; });
  Flow().OnPlayClicked();
  Run(1);
  for (int i = 0; i < 2; ++i) Flow().LevelOver(true, false, false);  // the player taps twice
  Run(1);
  EXPECT_EQ(std::pair(active, settled), std::pair(1, 1));

  AddObject("Game").Add<GameManager>();
  Scenes::SetActive(**std::ranges::find(Scenes::Loaded(), std::string("NavBar"), &Scene::Name));
  Run(1);
  EXPECT_EQ(Where(), "SagaMap with map");
  EXPECT_EQ(std::pair(active, settled), std::pair(2, 2));
}

TEST_F(SceneFlow, QuittingInALevelDoesNotShowTheMap) {
  Open();
  Flow().OnPlayClicked();
  Run(1);
  int shown = 0;
  Flow().OnSagaMapActiveChanged.Add([&shown](bool isActive) { shown += isActive; });
  Loop::Quit();
  EXPECT_EQ(shown, 0);
}

TEST_F(SceneFlow, ALevelStartedWhenTheMapAppearsCancelsTheMapsArrival) {
  for (const bool fails : {false, true}) {
    Open();
    Flow().OnPlayClicked();
    Run(1);
    int shown = 0;
    Flow().sagaMapShowed.Add([&shown] { ++shown; });
    Flow().OnSagaMapActiveChanged.Add([](bool isActive) {
      if (isActive) Flow().OnPlayClicked();
    });
    levelFails = fails;  // fails the next load, which also leads to the map
    Flow().LevelOver(!fails, false, false);
    Run(1);
    EXPECT_EQ(Where(), "MainScene") << fails;
    EXPECT_TRUE(Flow().IsInLevel()) << fails;
    EXPECT_EQ(shown, 0) << fails;
  }
}

}  // namespace
}  // namespace game
