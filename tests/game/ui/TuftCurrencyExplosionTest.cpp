#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "game/ui/kits/TuftCurrencyExplosion.h"
#include "tests/game/kits/KitTest.h"

namespace game {
namespace {

class CurrencyBurst : public KitTest {
 protected:
  CurrencyBurst() {
    Rect& screen = AddObject("Canvas").Add<Canvas>().Area();
    from = screen.AddPanel("From", Layout::Bottom({10, 10}, 0));
    to = screen.AddPanel("To", Layout::Top({10, 10}, 0));
    burst = screen.AddChild<TuftCurrencyExplosion>("Coins", Layout::Fill());
    burst->SetSprite("icons/coin");
    burst->ObjectComplete.Add([this] {
      ++landed;
      if (onLanding) onLanding();
    });
    burst->ExplosionComplete.Add([this](TuftCurrencyExplosion&) { ++completed; });
  }
  float Swelling() const { return to->Place().Scale().x; }

  Ref<Rect> from, to;
  Ref<TuftCurrencyExplosion> burst;
  std::function<void()> onLanding;
  int landed = 0, completed = 0;
};

TEST_F(CurrencyBurst, LandsOneByOneAndThenIsComplete) {
  burst->collectInterval = 0.1f;
  burst->Trigger(3, from, to);
  Run(1);
  EXPECT_EQ(landed, 0);
  Run(0.08);
  EXPECT_EQ(landed, 1);
  EXPECT_GT(Swelling(), 1.1f);
  Run(0.25);
  EXPECT_EQ(landed, 3);
  EXPECT_EQ(completed, 0) << "the last one still swells";
  Run(0.1);
  EXPECT_EQ(completed, 1);
  EXPECT_EQ(Swelling(), 1);
  Run(1);
  EXPECT_EQ(completed, 1);
}

TEST_F(CurrencyBurst, LandsTogetherWithoutIntervals) {
  burst->explodeInterval = 0;
  burst->Trigger(50, from, to);
  while (landed == 0) Run(0.01);
  EXPECT_EQ(landed, 50);
  Run(0.2);
  EXPECT_EQ(completed, 1);
}

TEST_F(CurrencyBurst, CanBeStoppedAndBegunAnewAtAnyTime) {
  burst->explodeInterval = 0;
  onLanding = [this] { burst->Stop(); };
  burst->Trigger(5, from, to);
  Run(2);
  EXPECT_EQ(landed, 1);
  EXPECT_EQ(completed, 0);
  EXPECT_EQ(Swelling(), 1);

  onLanding = [this] {
    if (landed == 2) burst->Trigger(9);
  };
  burst->Trigger(4);
  Run(3);
  EXPECT_EQ(landed, 2 + 9);
  EXPECT_EQ(completed, 1);
}

TEST_F(CurrencyBurst, NeedsTwoPlaces) {
  const LogCapture log;
  burst->Trigger(3, to);
  Run(2);
  EXPECT_TRUE(log.Has("no source"));
  EXPECT_EQ(landed, 0);
}

}  // namespace
}  // namespace game
