#include "KitTest.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Picture.h"
#include "game/kits/spare/ScreenspaceCurrency.h"

namespace game {
namespace {

class CurrencyBurst : public KitTest {
 protected:
  CurrencyBurst() {
    Rect& canvas = AddObject("Canvas").Add<Canvas>().Area();
    screen = canvas.AddPanel("Burst", Layout::Fill()).Object().Add<ScreenspaceCurrencyScreen>();
    screen->prototypeImage = screen->Get<Rect>()->AddChild<Picture>("Icon", Layout::Center({60, 60}));
    screen->moveDuration = 0.4f;
    screen->Spawn.Add(&*screen, [this] { ++spawned; });
    screen->Remove.Add(&*screen, [this] { ++removed; });
  }
  Ref<ScreenspaceCurrencyScreen> screen;
  int spawned = 0, removed = 0;
};

TEST_F(CurrencyBurst, EndsWithItsLastIcon) {
  const Promise burst = screen->Play(5, "icons/coin", {}, {300, 300});
  EXPECT_EQ(spawned, 1);
  Run(0.3);
  EXPECT_EQ(spawned, 5);
  const Promise other = screen->Play(1, "icons/coin", {}, {300, 300});
  Run(0.35);
  EXPECT_EQ(removed, 5);
  EXPECT_TRUE(burst.IsResolved());
  EXPECT_FALSE(other.IsResolved()) << "the first one leaves the screen to it";
  Run(0.3);
  EXPECT_EQ(removed, 6);
  EXPECT_TRUE(other.IsResolved());
  EXPECT_FALSE(screen->Object().IsActive());
}

TEST_F(CurrencyBurst, OfNothingIsOverAtOnce) {
  EXPECT_TRUE(screen->Play(0, "icons/coin", {}, {}).IsResolved());
  EXPECT_FALSE(screen->Object().IsActive());
  EXPECT_EQ(spawned, 0);
}

}  // namespace
}  // namespace game
