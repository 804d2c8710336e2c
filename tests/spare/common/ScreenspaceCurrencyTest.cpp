/*
 * Plays bursts of currency icons on a screen and checks when they end. Play copies the prototype
 * image once for each icon, spread over time, and returns a promise that belongs to this burst
 * alone. The screen raises Spawn and Remove, which the fixture counts, and its object is inactive
 * once nothing is left to show. With a flight time of 0.4 seconds, the times passed to Run decide
 * which icons are still under way.
 */
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Picture.h"
#include "spare/common/ScreenspaceCurrency.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

class CurrencyBurst : public KitTest {
 protected:
  CurrencyBurst() {
    Rect& canvas = AddObject("Canvas").Add<Canvas>().Area();
    screen_ = canvas.AddPanel("Burst", Layout::Fill()).Object().Add<ScreenspaceCurrencyScreen>();
    screen_->prototypeImage = screen_->Get<Rect>()->AddChild<Picture>("Icon", Layout::Center({60, 60}));
    screen_->moveDuration = 0.4f;
    screen_->Spawn.Add(&*screen_, [this] { ++spawned_; });
    screen_->Remove.Add(&*screen_, [this] { ++removed_; });
  }
  // Becomes empty when the screen is destroyed, which one of the tests checks.
  Ref<ScreenspaceCurrencyScreen> screen_;
  int spawned_ = 0, removed_ = 0;
};

TEST_F(CurrencyBurst, EndsWithItsLastIcon) {
  const Promise burst = screen_->Play(5, "icons/coin", {}, {300, 300});
  EXPECT_EQ(spawned_, 1);
  Run(0.3);
  EXPECT_EQ(spawned_, 5);
  const Promise other = screen_->Play(1, "icons/coin", {}, {300, 300});
  // At 0.65 seconds the five icons of the first burst are gone. The second burst began at 0.3, so
  // its icon flies until about 0.7.
  Run(0.35);
  EXPECT_EQ(removed_, 5);
  EXPECT_TRUE(burst.IsResolved());
  EXPECT_FALSE(other.IsResolved()) << "the end of the first burst must not end the second one";
  Run(0.3);
  EXPECT_EQ(removed_, 6);
  EXPECT_TRUE(other.IsResolved());
  EXPECT_FALSE(screen_->Object().IsActive());
}

TEST_F(CurrencyBurst, EndsWhenItsScreenIsDisabled) {
  const Promise hidden = screen_->Play(9, "icons/coin", {}, {300, 300});
  Run(0.05);
  // Few icons can have finished after 0.05 seconds, yet nine removals are expected, so listeners
  // can rely on the full count.
  screen_->Object().SetActive(false);
  Run(0.7);
  EXPECT_EQ(removed_, 9);
  EXPECT_TRUE(hidden.IsResolved()) << "the promise must resolve when the screen is disabled";

  screen_->Play(3, "icons/coin", {}, {300, 300});
  // Here just the component is disabled, and its object has to become inactive as well.
  screen_->SetEnabled(false);
  Run(0.7);
  EXPECT_FALSE(screen_->Object().IsActive());
}

TEST_F(CurrencyBurst, CopiesItsPrototypeAndPlaysHaptics) {
  // Counts the haptic calls; a single icon causes two of them by the end of its flight.
  struct Controller : ScreenspaceCurrencyController {
    int felt = 0;
    void OnPlayHaptic() override { ++felt; }
  };
  Controller& controller = AddObject("Controller").Add<Controller>();
  controller.screenspaceCurrencyScreen = screen_;
  Run(0.01);
  screen_->prototypeImage->SetColor({1, 0, 0, 1});
  screen_->prototypeImage->Area().SetLayout({.pivot = {0.5f, 0}, .size = {60, 60}});
  screen_->prototypeImage->Place().SetScale({2, 3, 1});
  screen_->prototypeImage->Place().SetLocalRotation(Rotation::Euler(0, 0, 30));
  controller.Play(1, "icons/coin", {}, {300, 300});
  Run(0.2);
  // The prototype is a child of the screen too, so the copy is taken from the end of the list. It
  // is checked halfway through its flight, when scale and rotation must still be those of the
  // prototype.
  const Transform& icon = *screen_->Place().Children().back();
  EXPECT_EQ(icon.Get<Picture>()->Color(), (Color{1, 0, 0, 1}));
  EXPECT_EQ(icon.Get<Rect>()->GetLayout().pivot, (Vec2{0.5f, 0})) << "the icon must keep the pivot of its prototype";
  EXPECT_EQ(icon.Scale(), (Vec3{2, 3, 1}));
  EXPECT_NEAR(icon.LocalRotation().ToEuler().z, 30, 0.01);
  Run(0.5);
  EXPECT_EQ(controller.felt, 2);
}

TEST_F(CurrencyBurst, ShowsCopiesOfAHiddenPrototype) {
  Templates().Add("Hidden coin", [](GameObject& coin) {
    coin.Add<Picture>().Area().SetLayout(Layout::Center({60, 60}));
    coin.SetActive(false);
  });
  // A copy of an inactive object starts inactive, so Play has to activate the icon without
  // touching the prototype.
  screen_->prototypeImage = Template::Named("Hidden coin").Copy(screen_->Place()).Get<Picture>();
  screen_->Play(1, "icons/coin", {}, {300, 300});
  EXPECT_TRUE(screen_->Place().Children().back()->Object().IsActive());
  EXPECT_FALSE(screen_->prototypeImage->Object().IsActive());
}

TEST_F(CurrencyBurst, ItsScreenMayBeDestroyedWithTheLastIcon) {
  const LogCapture log;
  // The screen is destroyed while it is still raising its own event, so it must not use itself
  // afterwards. An error would show in the log.
  screen_->Remove.Add(&*screen_, [this] { screen_->Object().Destroy(); });
  screen_->Play(1, "icons/coin", {}, {300, 300});
  Run(0.7);
  EXPECT_FALSE(screen_);
  EXPECT_EQ(log.text, "");
}

TEST_F(CurrencyBurst, EndsWhenAnIconWasDestroyedInFlight) {
  const Promise burst = screen_->Play(3, "icons/coin", {}, {300, 300});
  Run(0.1);
  // The destroyed icon still has to be counted as removed, or the burst would wait for it forever.
  screen_->Place().Children().back()->Object().Destroy();
  Run(0.7);
  EXPECT_EQ(removed_, 3);
  EXPECT_TRUE(burst.IsResolved()) << "the promise must resolve although an icon was destroyed";
}

TEST_F(CurrencyBurst, WithoutIconsEndsImmediately) {
  EXPECT_TRUE(screen_->Play(0, "icons/coin", {}, {}).IsResolved());
  EXPECT_FALSE(screen_->Object().IsActive());
  EXPECT_EQ(spawned_, 0);
}

}  // namespace
}  // namespace game
