#include <SDL.h>

#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/common/config/LeagueConfigs.h"
#include "game/common/config/MasterConfigs.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/config/WorldConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/leagues/LeagueInfoPanel.h"
#include "game/home/leagues/LeagueTab.h"
#include "game/home/sagamap/SagaMapCameraController.h"
#include "game/home/startup/PopupBootstrap.h"
#include "game/home/tabs/NavBarButtonsManager.h"
#include "game/home/tabs/NavBarFollowers.h"
#include "game/home/tabs/NavBarLegacyGenericButton.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/popups/PopupManager.h"
#include "game/parts/popups/PopupView.h"
#include "game/parts/widgets/RectEdgeExtensions.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/flow/IWorldMap.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/navbarandclouds/NavBarCanvasSwitcher.h"
#include "game/run/navbarandclouds/NavBarManager.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {
using Type = NavBarButtonType;

// A bar with four tabs, and the cloud.
class NavBar : public KitTest {
 protected:
  NavBar() {
    GameObject& object = AddObject("Navigation bar");
    object.SetActive(false);
    Canvas& canvas = object.Add<Canvas>();
    NavBarCanvasSwitcher& switcher = object.Add<NavBarCanvasSwitcher>();
    switcher.transparentCanvas_B.navBarCanvas = canvas.Area().AddChild<Group>("Bar", Layout::Fill());
    group_ = switcher.transparentCanvas_B.navBarCanvas;
    switcher.transparentCanvas_B.rectTransform = group_->Area();
    raceOver_ = group_->Area().AddPanel("Race over", {}).Object();
    raceOver_->SetActive(false);
    switcher.transparentCanvas_B.RaceOver = raceOver_;
    for (const Type type : {Type::Skins, Type::Map, Type::League, Type::Play}) {
      tabs_[type] = group_->Area().AddPanel("Tab", {}).Object().Add<NavBarLegacyGenericButton>();
      tabs_[type]->buttonType = type;
    }
    NavBarManager& manager = object.Add<NavBarManager>();
    manager.canvasSwitcher = switcher;
    cloud_ = canvas.Area().AddPanel("Cloud", Layout::Center({100, 100}, {2200, 0}));
    manager.cloudTransition = cloud_;
    object.Add<NavBarButtonsManager>();
    object.SetActive(true);
    bar_ = manager;
    Run(0.5);
  }
  bool IsShown() const { return group_->Object().IsActive() && group_->Alpha() == 1; }
  bool HasFocus(Type type) const { return tabs_.at(type)->Get<Rect>()->GetLayout().size.x == 190; }

  Ref<NavBarManager> bar_;
  Ref<Group> group_;
  Ref<GameObject> raceOver_;
  Ref<Rect> cloud_;
  std::map<Type, Ref<NavBarLegacyGenericButton>> tabs_;
};

TEST_F(NavBar, IsShownWhenRequestedAndNotBlocked) {
  EXPECT_TRUE(IsShown()) << "the bar must be visible from the start";
  GameObject &first = AddObject("First"), &second = AddObject("Second");
  NavBarManager::BlockNavBarVisibility(&first);
  EXPECT_FALSE(group_->Object().IsActive()) << "a block must hide the bar at once";
  NavBarManager::BlockNavBarVisibility(&second);
  NavBarManager::BlockNavBarVisibility(&second);
  bar_->ShowNavBar();
  NavBarManager::UnblockNavBarVisibility(&first, true);
  Run(0.5);
  EXPECT_FALSE(IsShown()) << "the second block must keep the bar hidden";
  NavBarManager::UnblockNavBarVisibility(&second, true);
  Run(0.5);
  EXPECT_TRUE(IsShown());

  NavBarManager::BlockNavBarVisibility(&first);
  NavBarManager::UnblockNavBarVisibility(&first, false);
  Run(0.5);
  EXPECT_FALSE(IsShown()) << "the block was released without the request to show the bar";
  NavBarManager::BlockNavBarVisibility(&first);
  NavBarManager::UnblockNavBarVisibility(&first, true);
  Run(0.5);
  EXPECT_FALSE(IsShown()) << "the bar was not requested since it was hidden";

  NavBarManager::BlockNavBarVisibility(&first);
  first.Destroy();
  bar_->ShowNavBar();
  Run(0.5);
  EXPECT_TRUE(IsShown()) << "a block must end with its owner";
}

TEST_F(NavBar, HidesBehindAPopup) {
  Templates().Add("Plain popup", [](GameObject& object) { object.Add<PopupView>(); });
  for (const char* name : {"Whole", "Part"}) Scenes().Add(name, [](Scene&) -> Routine { co_return; });
  bar_->Object().KeepBetweenScenes();
  PopupBootstrap::Initialize({.popups = {{.id = "one", .resourcesPath = "Plain popup"}}});
  const Ref<PopupManager> popups = PopupManager::Instance();
  const auto popup = popups->Enqueue("one");
  Run(0.05);
  EXPECT_FALSE(IsShown());
  popup->Close();
  Run(0.5);
  EXPECT_TRUE(IsShown());

  popups->Enqueue("one");
  Run(0.05);
  popups->Suspend();
  Run(0.5);
  EXPECT_FALSE(IsShown()) << "the bar must stay hidden until the next scene has loaded";
  Scenes::Load("Whole");
  Run(0.05);
  EXPECT_FALSE(popups->IsSuspended());
  popups->Suspend();
  Scenes::LoadBeside("Part");
  Run(0.05);
  EXPECT_TRUE(popups->IsSuspended()) << "a scene that is loaded beside another must not end the suspension";
}

TEST_F(NavBar, HidesBehindALeagueLadderInTheScene) {
  LeagueTab& tab = AddObject("Leagues").Add<LeagueTab>();
  tab.infoTab = AddObject("Ladder").Add<LeagueInfoPanel>();
  tab.infoTab->Object().SetActive(false);
  for (const bool isShown : {true, false}) {
    isShown ? bar_->ShowNavBar() : bar_->HideNavBar();
    tab.OpenLeagueTab();
    Run(0.5);
    EXPECT_FALSE(IsShown());
    tab.CloseLeagueTab();
    Run(0.5);
    EXPECT_EQ(IsShown(), isShown) << "the bar must be as it was before the tab opened";
  }
}

TEST_F(NavBar, TheOtherLayoutReplacesIt) {
  Group& old = bar_->Get<Canvas>()->Area().AddChild<Group>("Old bar", Layout::Fill());
  bar_->canvasSwitcher->transparentCanvas.navBarCanvas = old;
  {
    const ConfigOverride tuning(KWNewUIButtonsConfig{.IsNewNavBar = false});
    bar_->SetFocusOn(Type::League);  // the new bar still exists, but its tabs get the shape of the old bar
    Run(0.3);
    bar_->ShowNavBar();
    Run(0.5);
    EXPECT_EQ(old.Alpha(), 1);
    EXPECT_FALSE(group_->Object().IsActive()) << "the new bar must be hidden while the old one is visible";
  }
  bar_->ShowNavBar();
  bar_->SetFocusOn(Type::Skins);
  Run(0.5);
  EXPECT_TRUE(IsShown());
  EXPECT_FALSE(old.Object().IsActive());
  EXPECT_EQ(tabs_[Type::Map]->Get<Rect>()->Size(), Vec2(170, 170));
}

TEST_F(NavBar, StaysWhenThereIsNoOtherLayout) {
  const ConfigOverride tuning(KWNewUIButtonsConfig{.IsNewNavBar = false});
  bar_->HideNavBar();
  Run(0.5);
  bar_->ShowNavBar();
  Run(0.5);
  EXPECT_TRUE(IsShown());
}

TEST_F(NavBar, ShowsAFinishedRace) {
  bar_->ShowNavBar();
  EXPECT_FALSE(raceOver_->IsActive());
  Preferences::Set(PlayerPrefsKeys::RACE_JUST_FINISHED, 1);
  bar_->ShowNavBar();
  EXPECT_TRUE(raceOver_->IsActive());
}

TEST_F(NavBar, OnlyOneTabHasTheFocus) {
  EXPECT_TRUE(HasFocus(Type::Map));
  bar_->SetFocusOn(Type::League);
  Run(0.3);
  EXPECT_TRUE(HasFocus(Type::League));
  EXPECT_FALSE(HasFocus(Type::Map));
  EXPECT_EQ(bar_->currentlySelected, Type::Play);
  bar_->SetFocusOn(Type::World);
  Run(0.3);
  EXPECT_TRUE(HasFocus(Type::League)) << "a missing tab must not take the focus";
  bar_->SetFocusOn(Type::Play);
  Run(0.3);
  EXPECT_FALSE(HasFocus(Type::League));

  GameObject& chest = AddObject("Chest");
  NavBarManager::BlockNavBarVisibility(&chest);
  bar_->SetFocusOn(Type::Map);
  Run(0.1);
  NavBarManager::UnblockNavBarVisibility(&chest, true);
  Run(0.3);
  EXPECT_TRUE(HasFocus(Type::Map)) << "the focus that was set while the bar was hidden must count";

  tabs_[Type::Map]->Get<Rect>()->SetSize({50, 50});
  bar_->SetFocusOn(Type::Map, true);
  Run(0.3);
  EXPECT_TRUE(HasFocus(Type::Map)) << "the focus must not depend on the size of the tab";
}

TEST_F(NavBar, APressRaisesTheActionsOfItsTab) {
  AddObject("Flow").Add<SceneLoader>();
  int onMap = 0, inLevel = 0;
  tabs_[Type::Map]->sagaMapOpenedAction.Add([&] { ++onMap; });
  tabs_[Type::Map]->sagaMapClosedAction.Add([&] { ++inLevel; });
  tabs_[Type::Map]->ButtonPressed();
  EXPECT_EQ(onMap, 1);
  EXPECT_EQ(inLevel, 0);
}

TEST_F(NavBar, ATabWorksWithoutANavigationBar) {
  const LogCapture log;  // lines about a scene that does not exist
  SceneLoader& flow = AddObject("Flow").Add<SceneLoader>();
  bar_->Object().Destroy();
  Run(0.1);
  NavBarLegacyGenericButton& tab =
      AddObject("Menu").Add<Canvas>().Area().AddPanel("Tab", {}).Object().Add<NavBarLegacyGenericButton>();
  tab.buttonType = Type::Play;
  Run(0.1);
  ASSERT_FALSE(flow.IsInLevel());
  tab.ButtonPressed();
  EXPECT_TRUE(flow.IsInLevel());
}

struct World : IWorldMap {
  bool isWorldMap = false;
  void ShowHome() override {}
  bool IsHomeVisible() const override { return !isWorldMap; }
  void TakeInForgottenWin() override {}
  void StoreLoss(float) override {}
  void LeaveLevel() override {}
  void SetMainViewProgress(float) override {}
  void ShowWorldMapView() override {}
  bool IsWorldMap() const override { return isWorldMap; }
  std::optional<PlayedCountry> CountryOfLevel() const override { return {}; }
  float GetActualProgress(float) const override { return 0; }
  bool IsQuestBeingPlayedNow() const override { return false; }
  bool IsQuestCompleted() const override { return false; }
  void LeaveQuestIfExpired() override {}
};

TEST_F(NavBar, ATabLeadsOnlyToAScreenThatIsNotShown) {
  const ConfigOverride config(VortelWorldMapConfig{.IsWorldMapEnabled = true, .worldMapUnlockLevel = 0});
  World& world = AddObject("Country").Add<World>();
  SceneLoader& flow = AddObject("Flow").Add<SceneLoader>();
  flow.worldMap = world.Object();
  flow.SetMode();
  ASSERT_FALSE(flow.IsSagaMap());
  NavBarLegacyGenericButton& tab = *tabs_[Type::Map];
  int left = 0;
  tab.sagaMapClosedAction.Add([&left] { ++left; });
  for (const bool isWorldMap : {false, true}) {
    world.isWorldMap = isWorldMap;
    for (const Type type : {Type::Map, Type::World}) {
      tab.buttonType = type;
      bar_->currentlySelected = Type::Play;
      left = 0;
      tab.ButtonPressed();
      EXPECT_EQ(left, isWorldMap == (type == Type::Map)) << isWorldMap << static_cast<int>(type);
    }
  }
}

TEST_F(NavBar, TheConfigurationHidesTabs) {
  const ConfigOverride noLeague(KWZLeagueConfig{.Enabled = false});
  const ConfigOverride noMap(LevelStartUIConfig{.mapButtonEnabled = false});
  GameObject& object = AddObject("Other bar");
  object.Add<NavBarButtonsManager>();
  std::vector<Ref<GameObject>> made;
  for (const Type type : {Type::Skins, Type::Map, Type::League}) {
    GameObject& tab = object.AddChild("Tab");
    tab.SetActive(false);
    tab.Add<NavBarLegacyGenericButton>().buttonType = type;
    tab.SetActive(type != Type::Skins);
    made.push_back(tab);
  }
  Run(0.01);
  EXPECT_TRUE(made[0]->IsActive()) << "an enabled tab must be visible, even if its template is inactive";
  EXPECT_FALSE(made[1]->IsActive());
  EXPECT_FALSE(made[2]->IsActive());
}

// ---- the cloud ----

TEST_F(NavBar, TheCloudUncoversTheMapOnceItIsReady) {
  bar_->currentCloudXPos = 0;
  GameObject& map = AddObject("Map");
  SagaMapCameraController& point = map.Add<SagaMapCameraController>();
  Camera& camera = map.AddChild("Eye").Add<Camera>();
  point.Camera = camera;
  Run(0.1);
  EXPECT_FALSE(camera.IsEnabled());
  EXPECT_EQ(bar_->currentCloudXPos, 0);
  Run(0.7);
  EXPECT_TRUE(camera.IsEnabled());
  EXPECT_EQ(bar_->currentCloudXPos, 1);
  EXPECT_EQ(cloud_->Position().x, 2200);
}

TEST_F(NavBar, ItsStartDisablesTheScreenSaver) {
  ASSERT_EQ(SDL_InitSubSystem(SDL_INIT_VIDEO), 0);
  SDL_EnableScreenSaver();
  AddObject("Another bar").Add<NavBarManager>().canvasSwitcher = bar_->canvasSwitcher;
  Run(0.02);
  EXPECT_FALSE(SDL_IsScreenSaverEnabled());
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

TEST_F(NavBar, TheCloudMovesForEachSceneChange) {
  struct Step {
    void (*move)(NavBarManager& bar);
    int during, after;
    bool inTransition;  // after the movement
    float place;
  };
  const Step steps[] = {
      {[](NavBarManager& b) { b.FadeToPlayStart(); }, 1, 0, true, 0},
      {[](NavBarManager& b) { b.FadeToPlayStart(); }, 0, 0, true, 0},
      {[](NavBarManager& b) { b.FadeToPlayEnd(); }, 0, -1, false, -2200},
      {[](NavBarManager& b) { b.FadeToSagaMapStart({}); }, -1, 0, true, 0},
      {[](NavBarManager& b) { b.FadeToSagaMapEnd(false); }, 0, 1, false, 2200},
      {[](NavBarManager& b) { b.FadeToTowerStart(); }, 1, 0, true, 0},
      {[](NavBarManager& b) { b.FadeToTowerEnd(); }, 0, -1, false, -2200},
      {[](NavBarManager& b) { b.FadeToSagaMapEnd(true); }, 1, 1, false, 2200},
      {[](NavBarManager& b) { b.ParkCloudForGameplay(); }, -1, -1, false, 2200},
  };
  for (const Step& step : steps) {
    SCOPED_TRACE(&step - steps);
    step.move(*bar_);
    EXPECT_EQ(bar_->currentCloudXPos, step.during);
    Run(0.55);
    EXPECT_EQ(bar_->currentCloudXPos, step.after);
    EXPECT_EQ(bar_->isInTransition(), step.inTransition);
    EXPECT_EQ(cloud_->Position().x, step.place);
  }
}

TEST_F(NavBar, ANewSceneChangeFinishesTheRunningOne) {
  for (const char* from : {"the map", "a level"}) {
    SCOPED_TRACE(from);
    bar_->FadeToPlayStart();
    Run(0.1);
    bar_->FadeToPlayEnd();
    EXPECT_EQ(bar_->currentCloudXPos, 0) << "the running animation must jump to its end";
    Run(0.5);
    EXPECT_EQ(bar_->currentCloudXPos, -1);
    EXPECT_FALSE(bar_->isInTransition());
  }
}

TEST_F(NavBar, AChangeToTheSecondModeTurnsTheLeavingCloudBack) {
  bar_->FadeToPlayStart();
  Run(0.4);
  bar_->FadeToPlayEnd();
  Run(0.1);
  bar_->FadeToTowerStart();
  EXPECT_TRUE(bar_->isInTransition());
  Run(0.4);
  EXPECT_EQ(cloud_->Position().x, 0);
  EXPECT_TRUE(bar_->isInTransition());
}

TEST_F(NavBar, WithoutItsAnimationTheCloudDoesNotMove) {
  bar_->useLateralAnimation = false;
  bar_->FadeToPlayStart();
  bar_->FadeToTowerEnd();
  bar_->ParkCloudForGameplay();
  Run(0.5);
  EXPECT_EQ(cloud_->Position().x, 2200);
  EXPECT_FALSE(bar_->isInTransition());
}

TEST_F(NavBar, WithoutACloudTheAnimationIsDisabled) {
  GameObject& object = AddObject("Plain bar");
  object.SetActive(false);
  NavBarManager& plain = object.Add<NavBarManager>();
  plain.canvasSwitcher = bar_->canvasSwitcher;
  object.SetActive(true);
  EXPECT_FALSE(plain.useLateralAnimation);
}

// ---- the second mode ----

TEST_F(NavBar, TheButtonOfTheSecondModeAppearsAtItsLevel) {
  const ConfigOverride master(VortelMasterConfig{.IsMasterEnabled = true, .masterUnlockLevel = 15});
  std::vector<std::string> opened;
  const Subscription listener =
      GSEvents::World().Sent.Add([&](const std::string&, const std::string& action, const std::string& panel) {
        if (action == "OPEN") opened.push_back(panel);
      });
  for (const auto& [level, expected] : {std::pair(14, 0), std::pair(15, 2)}) {
    Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, level);
    bar_->ShowMasterButton();
    EXPECT_EQ(opened.size(), expected) << level;
  }
  Preferences::Set(PlayerPrefsKeys::MASTER_POPUP_SHOWED, 1);
  bar_->ShowMasterButton();
  EXPECT_THAT(opened, testing::ElementsAre("PanelOldCoreButton", "PopupGeneral", "PanelOldCoreButton"));
  GSEvents::World().Sent.Remove(listener);
}

// ---- parts that make room for the bar ----

TEST_F(NavBar, ObjectsMoveUpForABanner) {
  Rect& area = AddObject("Canvas").Add<Canvas>().Area().AddPanel("Button", Layout::Center({100, 100}, {0, 30}));
  NavBarBannerOffsetFollower& follower = area.Object().Add<NavBarBannerOffsetFollower>();
  EXPECT_EQ(area.Position().y, 130) << "a banner is already visible, so the object must start above it";
  NavBarCanvasSwitcher::NavigationBarOffsetApplied.Raise(0);
  EXPECT_EQ(area.Position().y, 30);
  follower.SetEnabled(false);
  NavBarCanvasSwitcher::NavigationBarOffsetApplied.Raise(50);
  EXPECT_EQ(area.Position().y, 30);
}

TEST_F(NavBar, LiesLowerWithoutABanner) {
  struct Case {
    bool hasBanner, modifies;
    float y, offset;
  };
  for (const Case& one : {Case{true, true, -80, 100}, {false, true, -160, 0}, {true, false, 0, 0}}) {
    const ConfigOverride adverts(VortelMasterADConfig{.IsMasterBannerEnabled = one.hasBanner});
    GameObject& object = AddObject("Another bar");
    object.SetActive(false);
    NavBarCanvasSwitcher& switcher = object.Add<NavBarCanvasSwitcher>();
    switcher.modifyBottomBar = one.modifies;
    switcher.transparentCanvas_B.rectTransform = object.Add<Canvas>().Area().AddPanel("Bar", Layout::Center({9, 9}));
    float told = -1;
    const Subscription listener = NavBarCanvasSwitcher::NavigationBarOffsetApplied.Add([&](float offset) {
      EXPECT_EQ(NavBarCanvasSwitcher::CurrentNavigationBarOffset, offset);
      told = offset;
    });
    object.SetActive(true);
    NavBarCanvasSwitcher::NavigationBarOffsetApplied.Remove(listener);
    EXPECT_EQ(told, one.offset);
    EXPECT_EQ(switcher.Active().rectTransform->Position().y, one.y);
    if (!one.hasBanner || !one.modifies) continue;
    for (const bool isThere : {false, false, true}) {  // whether the network has a banner when it is asked
      VortelAdsManager::BannerAnswered.Raise(isThere);
      EXPECT_EQ(switcher.Active().rectTransform->Position().y, isThere ? one.y : -160);
      EXPECT_EQ(NavBarCanvasSwitcher::CurrentNavigationBarOffset, isThere ? one.offset : 0);
    }
  }
}

TEST_F(NavBar, TheMapTabIsShownOnlyIfThereIsAMap) {
  GameObject& object = AddObject("Menu");
  object.SetActive(false);
  ShowIfNavBar& menu = object.Add<ShowIfNavBar>();
  const auto isShown = [&](Type type, bool mapButton, bool onlyWithoutMap) {
    const ConfigOverride start(LevelStartUIConfig{.mapButtonEnabled = mapButton});
    menu.target = tabs_[type]->Object();
    menu.onlyIfNoSagaMap = onlyWithoutMap;
    object.SetActive(false);
    object.SetActive(true);
    return menu.target->IsActive();
  };
  EXPECT_FALSE(isShown(Type::Map, false, false));
  EXPECT_TRUE(isShown(Type::Skins, false, false));
  EXPECT_TRUE(isShown(Type::Map, true, false));
  EXPECT_FALSE(isShown(Type::Map, true, true)) << "this object is only for games without a map";
}

TEST_F(NavBar, ABannerNeedsRoomWithoutANavigationBar) {
  group_->Object().SetActive(false);
  Rect& canvas = AddObject("Canvas").Add<Canvas>().Area();
  const auto heightOf = [&](bool hasBanner) {
    const ConfigOverride adverts(VortelMasterADConfig{.IsMasterBannerEnabled = hasBanner});
    Rect& area = canvas.AddPanel("Mission", Layout::Bottom({100, 100}, 40));
    area.Object().Add<StandsOnNavBar>();
    Run(0.1);
    return area.Position().y;
  };
  EXPECT_EQ(heightOf(true) - heightOf(false), 150);
}

TEST_F(NavBar, ObjectsOnTheBarKeepTheirHeightWhenThePhoneIsUnfolded) {
  group_->Object().SetActive(false);
  const ConfigOverride adverts(VortelMasterADConfig{.IsMasterBannerEnabled = true});
  Canvas& canvas = AddObject("Canvas").Add<Canvas>();
  canvas.SetLeastHeight(1920);
  Rect& area = canvas.Area().AddPanel("Mission", Layout::Bottom({100, 100}, 0));
  area.Object().Add<StandsOnNavBar>();
  for (const int height : {1920, 1440}) {
    Window::Pretend(1080, height);
    Run(0.1);
    EXPECT_NEAR(area.ToCanvas({}).y, 150, 0.1f) << height;
  }
  Window::Pretend(1080, 1920);
}

TEST_F(NavBar, EachEdgeOfAnAreaMovesAlone) {
  Rect& parent = AddObject("Canvas").Add<Canvas>().Area().AddPanel("Parent", Layout::Center({400, 300}));
  Rect& area = parent.AddPanel("Area", Layout::Fill());
  SetRight(area, 20);
  SetTop(area, 30);
  SetLeft(area, 5);
  SetBottom(area, -10);
  EXPECT_EQ(area.Size(), Vec2(375, 280));
  EXPECT_EQ(area.ToCanvas({}), parent.ToCanvas({5, -10}));
}

}  // namespace
}  // namespace game
