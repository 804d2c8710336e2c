#include <gtest/gtest.h>

#include <cmath>

#include "base/Log.h"
#include "base/MainThread.h"
#include "engine/Loop.h"
#include "engine/input/Input.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rect.h"
#include "game/common/config/Config.h"
#include "game/common/config/WorldConfigs.h"
#include "game/common/helpers/OfPlayer.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/world/WorldMapController.h"
#include "game/world/WorldV3Controller.h"
#include "game/world/country/CountryShapesController.h"
#include "game/world/country/PanelWorldMapController.h"
#include "game/world/country/WorldV3CountryFillIndicatorView.h"
#include "game/world/country/WorldV3CountryFillView.h"
#include "game/world/country/WorldV3HomeController.h"
#include "game/world/country/WorldV3HomeView.h"
#include "game/world/map/WorldV3MapController.h"
#include "game/world/quests/WorldMapQuestManager.h"
#include "game/world/quests/WorldV3QuestController.h"
#include "game/world/rivals/WorldV3SimulationController.h"
#include "game/world/state/WorldV3PersistenceController.h"
#include "game/world/state/WorldV3SaveFile.h"
#include "scenes/world/WorldTemplates.h"

namespace game {
namespace {

class HomeScreen : public testing::Test {
 protected:
  HomeScreen() {
    MainThread::Adopt();
    Files::SetPlayerFolder(testing::TempDir() + "homescreen");
    Preferences::DeleteAll();
    shapes_ = Scenes::Active().AddObject("Shapes").Add<CountryShapesController>();
  }
  ~HomeScreen() override { Loop::Quit(); }

  static WorldV3HomeView& AddUnseenHome() {  // shown only by the test
    GameObject& world = Scenes::Active().AddObject("World");
    world.SetActive(false);
    return scenes::AddHomeScreen(world);
  }
  static WorldV3HomeView& AddHome() {
    WorldV3HomeView& home = AddUnseenHome();
    home.Place().Parent()->Object().SetActive(true);
    return home;
  }
  void Show(WorldV3HomeView& home, const char* code) const {
    shapes_->ShowShape(WorldV3Atlas::Find(code));
    home.SetTextureDetails(*shapes_->CountryTextureModelBottom());
  }

  Ref<CountryShapesController> shapes_;
};

TEST_F(HomeScreen, TheBallDoesNotCoverTheProgressOfACountry) {
  WorldV3HomeView& home = AddUnseenHome();
  const Rect &ball = *home.playerAvatar, &share = *home.fillIndicatorView->target;
  // narrow, in pieces, low, and normal countries
  for (const char* const code : {"PM", "CL", "VN", "VU", "BS", "CM", "US"}) {
    Show(home, code);
    home.countryFillView->SetMilestonePositions();
    for (int percent = 0; percent < 100; ++percent) {
      home.SetProgress(static_cast<float>(percent) / 100);
      const Vec2 way = ball.Position() - share.Position();
      const float lowest = way.y - ball.Size().y * ball.GetLayout().pivot.y;
      const bool isAside = std::abs(way.x) >= (ball.Size().x + share.Size().x) / 2 - 20;  // the flag's edge may overlap
      const bool isAbove = lowest > -20;  // the tip of the flag points at the coast
      EXPECT_TRUE(isAside || isAbove) << code << " at " << percent << " %: " << lowest;
    }
  }
  constexpr float race = 200;  // a race's bar at the left edge of the screen
  home.fillIndicatorView->leftmost = race;
  home.SetProgress(0);
  home.UpdateIndicatorPosition();
  EXPECT_GT(share.Center().x - share.Size().x / 2, race);
}

// An unused phone must not draw until its battery is empty.
TEST_F(HomeScreen, TheBallRestsWhileNobodyTouchesTheScreen) {
  Scenes::Active().AddObject("Rules").Add<WorldV3Controller>();
  WorldV3HomeView& home = AddHome();
  home.Object().SetActive(true);
  const Transform& ball = *home.playerAvatar->Place().Children().back();
  const auto highest = [&](int seconds) {
    float height = 0;
    for (int frame = 0; frame < 60 * seconds; ++frame) {
      Loop::RunFrame(1.0 / 60);
      height = std::max(height, ball.LocalPosition().y);
    }
    return height;
  };
  EXPECT_GT(highest(18), 50);
  highest(4);
  EXPECT_EQ(highest(5), 0);
  Input::Report(Input::Touch::Press, {5, 5});
  highest(1);
  Input::Report(Input::Touch::Release, {5, 5});
  EXPECT_GT(highest(18), 50);
}

TEST_F(HomeScreen, TheFlagMovesAlongItsEdge) {
  WorldV3HomeView& home = AddUnseenHome();
  home.lowestIndicator = 0;
  home.playerAvatar->SetLayout({});  // too small to be in the way
  Show(home, "FR");
  home.SetProgress(0.5f);
  const Rect& flag = *home.fillIndicatorView->target;
  EXPECT_NEAR(flag.Position().y, home.countryFillView->LowerPlaceAt(0.5f).y, 0.1f);
  home.SetTextureDetails(*shapes_->CountryTextureModelTop());
  home.SetProgress(0.5f);
  EXPECT_NEAR(flag.Position().y, home.countryFillView->PlaceAt(0.5f).y, 0.1f);
}

TEST_F(HomeScreen, ACompletedWorldShowsNoProgress) {
  Scenes::Active().AddObject("Rules").Add<WorldV3Controller>();
  WorldV3HomeView& home = AddHome();
  WorldV3PersistenceController().SetCurrentCountryProgress(0.8f);
  Show(home, "FR");
  home.DoReset();
  const GameObject& share = home.fillIndicatorView->target->Object();
  EXPECT_TRUE(share.IsActive());
  WorldV3PersistenceController().SetIsInWorldCompletedMode(true);
  home.AnimateHomeToCurrent(true, false, 0, Ease::Linear);
  EXPECT_FALSE(share.IsActive());
}

TEST_F(HomeScreen, IsHiddenWhileTheMapIsOpen) {
  const ConfigOverride<VortelWorldMapConfig> on(VortelWorldMapConfig{.IsWorldMapEnabled = true});
  GameObject& rules = Scenes::Active().AddObject("Rules");
  rules.Add<WorldV3SimulationController>();
  WorldV3MapController& map = rules.Add<WorldV3MapController>();
  WorldV3Controller& world = rules.Add<WorldV3Controller>();
  WorldV3HomeController& home = rules.Add<WorldV3HomeController>();
  GameObject& place = Scenes::Active().AddObject("World");
  place.SetActive(false);
  home.homeView = scenes::AddHomeScreen(place);
  place.SetActive(true);
  rules.Add<WorldMapController>().ShowMainView();
  Loop::RunFrame(0.01);
  EXPECT_TRUE(home.IsHomeVisible());
  world.OnFooterMenuClicked();
  EXPECT_FALSE(home.IsHomeVisible());
  map.CloseClick.Raise();
  EXPECT_TRUE(home.IsHomeVisible());
}

TEST_F(HomeScreen, CountsUpFromTheLastShownProgressOrFromZero) {
  Scenes::Active().AddObject("Rules").Add<WorldV3Controller>();
  WorldV3HomeView& home = AddUnseenHome();
  const auto says = [&home] { return home.fillIndicatorView->text->Text(); };
  const auto run = [](double seconds) {
    for (double time = 0; time < seconds; time += 1.0 / 60) Loop::RunFrame(1.0 / 60);
  };
  WorldV3PersistenceController().SetCurrentCountryProgress(0.125f);
  Show(home, "FR");
  home.DoReset();
  EXPECT_EQ(says(), "12%");
  const struct {
    float progress;
    const char *first, *middle, *last;
  } changes[] = {{0.625f, "12%", "38%", "62%"}, {0.2f, "62%", "10%", "20%"}};
  for (const auto& change : changes) {
    WorldV3PersistenceController().SetCurrentCountryProgress(change.progress);
    home.AnimateHomeToCurrent(false, true, 0.5f, Ease::Linear);
    run(0.4);
    EXPECT_EQ(says(), change.first);
    run(1.1);
    EXPECT_EQ(says(), change.middle);
    run(1.2);
    EXPECT_EQ(says(), change.last);
  }
}

TEST_F(HomeScreen, AChangeReplacedBeforeItsStartDoesNotMoveTheFlag) {
  Scenes::Active().AddObject("Rules").Add<WorldV3Controller>();
  WorldV3HomeView& home = AddUnseenHome();
  const auto says = [&home] { return home.fillIndicatorView->text->Text(); };
  WorldV3PersistenceController().SetCurrentCountryProgress(0.2f);
  Show(home, "FR");
  home.TryUpdateIndicatorTargetPosition();
  EXPECT_EQ(says(), "20%") << "the indicator must show the stored progress before any change";
  WorldV3PersistenceController().SetCurrentCountryProgress(0.6f);
  home.AnimateHomeToCurrent(false, false, 0.5f, Ease::Linear);
  Loop::RunFrame(0.1);
  home.AnimateHomeToCurrent(false, false, 0, Ease::Linear);
  for (int frame = 0; frame < 60; ++frame) Loop::RunFrame(1.0 / 60);
  EXPECT_EQ(says(), "40%");
}

TEST_F(HomeScreen, WorksWithMissingParts) {
  const ConfigOverride<VortelWorldMapConfig> on(VortelWorldMapConfig{.IsWorldMapEnabled = true});
  GameObject& rules = Scenes::Active().AddObject("Rules");
  rules.Add<WorldV3SimulationController>();
  rules.Add<WorldV3Controller>();
  WorldV3HomeView& home = AddUnseenHome();
  home.flag = nullptr;
  home.title = nullptr;
  home.paintBucketInMainMenuButtonView = nullptr;
  WorldV3HomeController& controller = rules.Add<WorldV3HomeController>();
  controller.homeView = home;
  GameObject& world = home.Place().Parent()->Object();
  const auto panel = world.FindBelow<PanelWorldMapController>();
  panel->buttonWorld = nullptr;
  panel->countsDeclinedOnly = false;
  WorldV3PersistenceController().SetCurrentCountryProgress(0.3f);
  Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 9);
  Preferences::Set("last_asmr", -1);
  const LogCapture log;
  world.SetActive(true);
  panel->Object().SetActive(true);
  Loop::RunFrame(0.01);
  controller.UpdateHome();
  EXPECT_EQ(home.fillIndicatorView->text->Text(), "30%");
  EXPECT_EQ(panel->textAsmr->Text(), "1");
  EXPECT_FALSE(log.Has("missing object")) << log.text;
}

TEST_F(HomeScreen, IsHiddenWithoutAWorld) {
  GameObject& rules = Scenes::Active().AddObject("Rules");
  rules.Add<WorldV3Controller>();
  WorldV3HomeView& home = AddUnseenHome();
  home.Object().SetActive(true);
  const ConfigOverride<WorldV3Config> off(WorldV3Config{.isEnabled = false});
  rules.Add<WorldV3HomeController>().homeView = home;
  Loop::RunFrame(0.01);
  EXPECT_FALSE(home.Object().IsActive());
}

TEST_F(HomeScreen, TheFlagFollowsAShapeBuiltByOtherCode) {
  GameObject& rules = Scenes::Active().AddObject("Rules");
  rules.Add<WorldV3Controller>();
  WorldV3HomeView& home = AddHome();
  rules.Add<WorldV3HomeController>().homeView = home;
  WorldV3PersistenceController().SetCurrentCountryProgress(0.3f);
  Loop::RunFrame(0.01);
  const auto flag = [&home] { return home.fillIndicatorView->target->Position(); };
  shapes_->ShowShape(WorldV3Atlas::Find("US"));
  const Vec2 before = flag();
  shapes_->ShowShape(WorldV3Atlas::Find("CL"));
  EXPECT_NE(flag(), before);
}

TEST_F(HomeScreen, ALevelIsDrawnOnTheCountryOfItsQuest) {
  const ConfigOverride<VortelWorldMapConfig> reached(VortelWorldMapConfig{.IsWorldMapEnabled = true});
  Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 99);
  PlayerTurn::Next();
  GameObject& rules = Scenes::Active().AddObject("Rules");
  WorldV3SimulationController& world = rules.Add<WorldV3SimulationController>();
  rules.Add<WorldV3Controller>();
  WorldV3QuestController& quests = rules.Add<WorldV3QuestController>();
  rules.Add<WorldMapQuestManager>();
  rules.Add<WorldV3HomeController>().homeView = AddHome();
  Loop::RunFrame(0.01);
  world.SetCountryOwner(*WorldV3Atlas::Find("CL"), &world.ChangeState().localPlayer);
  quests.TrySetQuestAvailable(true);
  quests.SetQuestBeingPlayedNow(true);
  shapes_->ShowShape(quests.PlayableCountry());
  const std::vector<float> coast = shapes_->CountryTextureModelTop()->Points();
  shapes_->OnPlaygroundInitialized();
  EXPECT_EQ(shapes_->CountryTextureModelTop()->Points(), coast);
}

}  // namespace
}  // namespace game
