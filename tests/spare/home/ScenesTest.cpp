#include "engine/tween/Animator.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Picture.h"
#include "game/home/startup/LoadingScreen.h"
#include "game/home/startup/Preload.h"
#include "game/run/finish/NewWinPanel.h"
#include "game/run/flow/FSMManager.h"
#include "spare/home/CheckAndStartCorrectScene.h"
#include "spare/home/LoadingView.h"
#include "spare/home/SplashScreenHandler.h"
#include "spare/run/OnGamePhaseChangeCallback.h"
#include "tests/game/common/helpers/KitTest.h"
#include "tests/game/run/adverts/AdNetwork.h"

namespace game {
namespace {

TEST_F(KitTest, ASceneThatIsOpenedFirstLoadsPreload) {
  Scenes list;
  list.Add("Preload", [](Scene&) -> Routine { co_return; });
  AddObject("Check").Add<CheckAndStartCorrectScene>();
  Run(0.1);
  EXPECT_EQ(Scenes::Active().Name(), "Preload");
}

TEST_F(KitTest, ASplashScreenHidesAfterItsAnimation) {
  GameObject& splash = AddObject("Splash");
  AnimatorStates states;
  for (const char* state : {"Shown", "Fading"}) states.Add(state, [](Animator&) { return Sequence().Pause(1); });
  states.OnTrigger("FadeOut", "Fading");
  Animator& animator = splash.Add<Animator>();
  animator.SetStates(states);
  splash.Add<SplashScreenHandler>().anim = animator;
  Run(0.1);
  EXPECT_EQ(animator.CurrentState(), "Shown");
  Preload::OnFinishPreloading.Raise();
  Run(2.2);
  EXPECT_EQ(animator.CurrentState(), "Fading");
  EXPECT_TRUE(splash.IsActive());
  Run(0.3);
  EXPECT_FALSE(splash.IsActive());
}

TEST_F(KitTest, SplashAndLoadingScreenStayOnTheirCanvas) {
  Rect& screen = AddObject("Canvas").Add<Canvas>().Area();
  Rect& splash = screen.AddPanel("Splash", Layout::Fill());
  splash.Object().Add<SplashScreenHandler>();
  Rect& loading = screen.AddPanel("Loading", Layout::Fill());
  loading.Object().Add<LoadingScreen>();
  for (const Rect* shown : {&splash, &loading}) EXPECT_TRUE(shown->Place().Parent());
}

TEST_F(KitTest, TrailsAreShownAndHiddenWithTheLoadingView) {
  LoadingView& view = AddObject("Loading").Add<LoadingView>();
  const Ref<GameObject> trail = AddObject("Trail");
  view.m_TrailParticles = {trail, nullptr};
  view.Show();
  view.Hide();
  EXPECT_FALSE(trail->IsActive());
  view.Show();
  EXPECT_TRUE(trail->IsActive());
}

TEST_F(KitTest, PhaseCallbacksAreCalledOncePerChange) {
  GameObject& object = AddObject("Callbacks");
  auto& callbacks = object.Add<OnGamePhaseChangeCallback>();
  std::string heard;
  callbacks.ToGame.Add([&] { heard += "game "; });
  callbacks.ToSuccess.Add([&] { heard += "success "; });
  callbacks.ToFailure.Add([&] { heard += "failure "; });
  callbacks.ToEnd.Add([&] { heard += "end "; });
  GamePhase before = GamePhase::MAIN_MENU;
  using enum GamePhase;
  for (const GamePhase phase : {GAME, GAME, FAILURE, GAME, BONUSEND, SUCCESS, END, MAIN_MENU}) {
    FSMManager::onGamePhaseChanged.Raise(std::exchange(before, phase), phase);
  }
  object.SetActive(false);
  FSMManager::onGamePhaseChanged.Raise(MAIN_MENU, GAME);
  EXPECT_EQ(heard, "game failure game success end ");
}

}  // namespace
}  // namespace game
