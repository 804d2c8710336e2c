#include "engine/input/Input.h"
#include "engine/scene/Template.h"
#include "engine/tween/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/run/adverts/AudioRvButton.h"
#include "game/run/hud/CoinView.h"
#include "game/run/hud/FeedbackUI.h"
#include "game/run/hud/GameMainMenuManager.h"
#include "game/run/hud/PreStartScreen.h"
#include "game/run/hud/UI.h"
#include "game/run/lives/LifeReviveCountdown.h"
#include "game/run/navbarandclouds/BouncingBallSpriteTween.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

class HudParts : public KitTest {
 protected:
  HudParts() : screen_(AddObject("Canvas").Add<Canvas>().Area()) {}
  Rect& Add(const char* name) { return screen_.AddPanel(name, Layout::Center({100, 100}, {10, 20})); }
  Rect& screen_;
};

TEST_F(HudParts, WorkWhenOthersAreMissing) {
  GameObject& object = screen_.AddPanel("Bare", Layout::Fill()).Object();
  object.Add<CoinView>().SetCurrency(1);
  AudioRvButton& life = object.Add<AudioRvButton>();
  life.timerImage = screen_.AddChild<Picture>("Time", Layout::Fill());
  life.ShowButton();
  Run(0.05);
  EXPECT_LT(life.timerImage->Fill(), 1);
  const LogCapture log;
  object.AddChild("Countdown").Add<LifeReviveCountdown>();
  object.AddChild("UI").Add<UI>().SettingsClicked();
  object.AddChild("Mode").Add<PreStartScreen>().ResetForNewLevel();
  bool hasEnded = false;
  Rect& praise = screen_.AddPanel("Praise", Layout::Fill());
  praise.Object().Add<FeedbackUI>().Show({}, "WOW!", screen_, [&] { hasEnded = true; });
  EXPECT_TRUE(hasEnded);
  Run(0.05);
  EXPECT_FALSE(log.Has("missing object"));
}

TEST_F(HudParts, TheLevelsDrawerClosesWithATapOrTheBackKey) {
  UI& ui = AddObject("UI").Add<UI>();
  ui.moreButton = Add("More").Object().Add<Button>();
  ui.SettingsClicked();
  Run(0.3);
  const auto touch = [](Vec2 place) {
    for (const Input::Touch step : {Input::Touch::Press, Input::Touch::Release}) {
      Input::Report(step, place);
      Run(0.05);
    }
  };
  touch(ui.moreButton->Area().Center());
  EXPECT_TRUE(ui.moreButton->Object().IsActive());
  touch({2, 2});
  Run(0.2);
  EXPECT_FALSE(ui.moreButton->Object().IsActive());

  ui.SettingsClicked();
  Input::ReportBackKey();
  Run(0.2);
  EXPECT_FALSE(ui.moreButton->Object().IsActive());
}

TEST_F(HudParts, APraiseUsesTheAnimatorOfItsScene) {
  FeedbackUI& praise = Add("Praise").Object().Add<FeedbackUI>();
  praise.newPanel = Add("Panel").Object().Add<Group>();
  praise.newPanel->Place().SetScale(0.8f);
  AnimatorStates movement;
  movement.Add(praise.newAnimStay,
               [&](Animator&) { return Sequence().Pause(0.2f).Call([&] { praise.OnAnimationFinished(); }); });
  praise.animator = praise.Object().Add<Animator>();
  praise.animator->SetStates(movement);
  praise.isStayAnim = true;
  int ended = 0;
  praise.Show({}, "WOW!", screen_, [&] { ++ended; });
  EXPECT_EQ(praise.newPanel->Place().Scale().x, 0.8f);
  Run(0.3);
  EXPECT_EQ(ended, 1);
}

TEST_F(HudParts, SetDisplayedCurrencyShowsAHiddenCoinCounter) {
  Rect& area = Add("Coins");
  area.Object().Add<Group>();
  CoinView& coins = area.Object().Add<CoinView>();
  coins.Show();
  area.Object().SetActive(false);
  coins.SetCurrency(5);
  EXPECT_FALSE(area.Object().IsActive()) << "SetCurrency alone must not show the coin counter";
  coins.SetDisplayedCurrency(5);
  EXPECT_TRUE(area.Object().IsActive());
  coins.Hide();
  Run(0.1);
  coins.SetCurrency(6);
  EXPECT_EQ(area.Get<Group>()->Alpha(), 1) << "the coin counter must be fully visible, although it was fading out";
  for (int value = 7; value < 12; ++value) {
    Run(0.1);
    coins.SetCurrency(value);
  }
  Run(0.4);
  EXPECT_EQ(area.Get<Group>()->Alpha(), 1);
  EXPECT_FLOAT_EQ(area.Place().Scale().x, 1) << "several quick changes must not make the counter grow";
}

TEST_F(HudParts, TheLevelStartShowsTheConfiguredParts) {
  GameObject &coins = AddObject("Coins"), &settings = AddObject("Settings");
  struct Case {
    LevelStartUIConfig start;
    bool mapIsMenu, coinsThere, settingsThere;
  };
  for (const Case& one : {Case{{.enabled = false}, false, true, true}, Case{{.enabled = false}, true, false, true},
                          Case{{.enabled = true, .settingsEnabled = false}, true, true, false},
                          Case{{.enabled = true, .coinWalletEnabled = false}, true, false, true}}) {
    const ConfigOverride start(one.start);
    const ConfigOverride menus(KWZCasualUIConfig{.IsSagaMapMainMenu = one.mapIsMenu});
    coins.SetActive(true);
    settings.SetActive(true);
    GameMainMenuManager& menu = AddObject("Menu").Add<GameMainMenuManager>();
    menu.CoinCounterObject = coins;
    menu.settingsSimplerObject = settings;
    Run(0.01);
    EXPECT_EQ(coins.IsActive(), one.coinsThere);
    EXPECT_EQ(settings.IsActive(), one.settingsThere);
    if (!one.mapIsMenu) continue;
    coins.SetActive(!one.coinsThere);
    menu.ResetForNewLevel();
    EXPECT_EQ(coins.IsActive(), one.coinsThere);
  }
}

TEST_F(HudParts, TheLatestLevelMenuIsTheInstanceFromItsCreation) {
  GameMainMenuManager& first = AddObject("Menu").Add<GameMainMenuManager>();
  EXPECT_EQ(GameMainMenuManager::Instance(), &first);
  GameMainMenuManager& second = AddObject("Menu of the next scene").Add<GameMainMenuManager>();
  second.Object().SetActive(false);
  EXPECT_EQ(GameMainMenuManager::Instance(), &second);
  second.Object().Destroy();
  EXPECT_EQ(GameMainMenuManager::Instance(), &first);
}

TEST_F(HudParts, TheBouncingBallCanPauseAndContinue) {
  GameObject& object = AddObject("Ball");
  BouncingBallSpriteTween& ball = object.Add<BouncingBallSpriteTween>();
  for (int bounce = 0; bounce < 2; ++bounce) {
    Run(1);
    EXPECT_NEAR(object.Place().LocalPosition().y, 300, 7);
    Run(1);
    EXPECT_NEAR(object.Place().LocalPosition().y, 0, 7);
  }
  ball.PauseTween();
  Run(1);
  EXPECT_NEAR(object.Place().LocalPosition().y, 0, 7);
  ball.StartTween();
  Run(0.5);
  ball.StartBouncing();
  Run(1.5);
  EXPECT_NEAR(object.Place().LocalPosition().y, 0, 7);

  GameObject& other = AddObject("Quick ball");
  other.Add<BouncingBallSpriteTween>().bounceUpTime = 0.1f;
  Run(1.1);
  EXPECT_NEAR(other.Place().LocalPosition().y, 300, 7) << "the ball must not rest on the ground";
}

}  // namespace
}  // namespace game
