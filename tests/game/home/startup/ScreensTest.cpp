// Screens that cover the game while it loads, and objects that react to its phases.
#include "engine/platform/Clock.h"
#include "engine/render/Graphics.h"
#include "engine/tween/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Slider.h"
#include "game/home/leaderboard/SuccessView.h"
#include "game/home/startup/LoadingScreen.h"
#include "game/home/startup/Preload.h"
#include "game/parts/popups/PopupHandle.h"
#include "game/run/finish/NewWinPanel.h"
#include "game/run/hud/MainMenuView.h"
#include "tests/game/common/helpers/KitTest.h"
#include "tests/game/run/adverts/AdNetwork.h"

namespace game {
namespace {

using Screens = KitTest;

TEST_F(Screens, TheLoadingBarCallsBackOnlyAfterACompletedAnimation) {
  GameObject& object = AddObject("Loading");
  LoadingScreen& loading = object.Add<LoadingScreen>();
  loading.fill = object.Add<Canvas>().Area().AddChild<Picture>("Bar", Layout::Fill());
  std::string called;
  loading.FillBar(0.5f, 0, [&] { called += "a"; });
  loading.FillBar(0.7f, 0.3f, [&] { called += "b"; });
  Run(0.1);
  EXPECT_TRUE(loading.GetTween().IsPlaying());
  loading.FillBar(7, 0.3f, [&] { called += "c"; });
  Run(0.5);
  EXPECT_EQ(called, "c");
  loading.fill = nullptr;
  loading.FillBar(1, 0.1f, [&] { called += "d"; });
  Run(0.2);
  EXPECT_EQ(called, "cd") << "the callback must also be called without a bar";
}

TEST_F(Screens, TheMainMenuShowsTheLevelNumber) {
  Rect& screen = AddObject("Canvas").Add<Canvas>().Area();
  MainMenuView& menu = screen.AddChild<Group>("Menu", Layout::Fill()).Object().Add<MainMenuView>();
  menu.levelText = screen.AddChild<Label>("Level", Layout::Fill());
  menu.Show(12);
  EXPECT_EQ(menu.levelText->Text(), "LEVEL 12");
}

TEST_F(Screens, TheWinScreenIsInactiveUntilItIsShown) {
  Rect& screen = AddObject("Canvas").Add<Canvas>().Area();
  GameObject& object = screen.AddChild<Group>("Win", Layout::Fill()).Object();
  SuccessView& view = object.Add<SuccessView>();
  Run(0.1);
  EXPECT_FALSE(object.IsActive());
  EXPECT_EQ(SuccessView::Instance(), &view);
  view.Show();
  Run(0.1);
  EXPECT_TRUE(object.IsActive());
}

TEST_F(Screens, ReleasingTheWinPopupHidesItsOverlay) {
  Rect& screen = AddObject("Canvas").Add<Canvas>().Area();
  SuccessView& view = AddObject("Win").Add<SuccessView>();
  view.noStar = screen.AddChild<Group>("Overlay", Layout::Fill());
  view.newWinPanel = screen.AddChild<Group>("Panel", Layout::Fill()).Object().Add<NewWinPanel>();
  view.Show();
  EXPECT_EQ(view.noStar->Alpha(), 1);
  view.ReleasePopup(PopupCompletion::Closed);
  EXPECT_EQ(view.noStar->Alpha(), 0);
  EXPECT_FALSE(view.noStar->BlocksTouches());
}

TEST_F(Screens, AnInactiveLoadingScreenDoesNotHideTheWorld) {
  GameObject& object = AddObject("Loading");
  const Ref<LoadingScreen> loading = object.Add<LoadingScreen>();
  loading->gameplayPrewarmTimeout = 0.1f;
  EXPECT_TRUE(Graphics::IsWorldHidden());
  object.SetActive(false);
  EXPECT_FALSE(Graphics::IsWorldHidden());
  object.SetActive(true);  // for example after a film
  Preload::OnFinishPreloading.Raise();
  Run(0.2);
  EXPECT_FALSE(loading);
}

TEST_F(Screens, TheVideoAfterAWinIsOfferedForALimitedTime) {
  Clock::BeginFrame(31);  // the SDK shows no advert earlier
  auto provider = std::make_unique<AdNetwork>();
  AdNetwork& network = *provider;
  network.loaded = false;
  sdk::MorvikAds::Initialize(std::move(provider), true);
  Rect& screen = AddObject("Canvas").Add<Canvas>().Area();
  SuccessView& view = screen.AddPanel("Win", Layout::Fill()).Object().Add<SuccessView>();
  Button& button = screen.AddPanel("Video", Layout::Fill()).Object().Add<Button>();
  view.m_RVButton = button;
  view.m_VisualTimer = screen.AddChild<Slider>("Time", Layout::Fill());
  GameObject& icon = button.Area().AddPanel("Icon", Layout::Fill()).Object();
  view.Init();
  view.Show();
  Run(1);
  EXPECT_FALSE(button.IsInteractable());
  EXPECT_EQ(icon.Get<Group>()->Alpha(), 0.5f);
  network.loaded = true;
  Run(4.9);
  EXPECT_TRUE(button.IsInteractable());
  EXPECT_EQ(icon.Get<Group>()->Alpha(), 1);
  EXPECT_NEAR(view.m_VisualTimer->Value(), 0.1f, 0.05f);
  Run(0.2);
  EXPECT_EQ(view.m_VisualTimer->Value(), 0);
  EXPECT_FALSE(button.IsInteractable());
  EXPECT_TRUE(button.Object().IsActive());
  view.Hide();
  EXPECT_FALSE(button.Object().IsActive());
  sdk::MorvikAds::Close();
}

}  // namespace
}  // namespace game
