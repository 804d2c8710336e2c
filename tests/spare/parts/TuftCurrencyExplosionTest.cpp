#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "spare/parts/TuftCurrencyExplosion.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

class CurrencyBurst : public KitTest {
 protected:
  CurrencyBurst() {
    Rect& screen = AddObject("Canvas").Add<Canvas>().Area();
    from_ = screen.AddPanel("From", Layout::Bottom({10, 10}, 0));
    to_ = screen.AddPanel("To", Layout::Top({10, 10}, 0));
    burst_ = screen.AddChild<TuftCurrencyExplosion>("Coins", Layout::Fill());
    burst_->SetSprite("icons/coin");
    burst_->ObjectComplete.Add([this] {
      ++landed_;
      if (onLanding_) onLanding_();
    });
    burst_->ExplosionComplete.Add([this](TuftCurrencyExplosion&) { ++completed_; });
  }
  float Swelling() const { return to_->Place().Scale().x; }

  Ref<Rect> from_, to_;
  Ref<TuftCurrencyExplosion> burst_;
  std::function<void()> onLanding_;
  int landed_ = 0, completed_ = 0;
};

TEST_F(CurrencyBurst, IconsLandOneByOneBeforeItCompletes) {
  burst_->collectInterval = 0.1f;
  burst_->Trigger(3, from_, to_);
  Run(1);
  EXPECT_EQ(landed_, 0);
  Run(0.08);
  EXPECT_EQ(landed_, 1);
  EXPECT_GT(Swelling(), 1.1f);
  Run(0.25);
  EXPECT_EQ(landed_, 3);
  EXPECT_EQ(completed_, 0) << "the burst is complete only after the last pulse";
  Run(0.1);
  EXPECT_EQ(completed_, 1);
  EXPECT_EQ(Swelling(), 1);
  Run(1);
  EXPECT_EQ(completed_, 1);
}

TEST_F(CurrencyBurst, IconsLandTogetherWithoutAnInterval) {
  burst_->explodeInterval = 0;
  burst_->Trigger(50, from_, to_);
  while (landed_ == 0) Run(0.01);
  EXPECT_EQ(landed_, 50);
  Run(0.2);
  EXPECT_EQ(completed_, 1);
}

TEST_F(CurrencyBurst, WaitsForIconsThatStartLate) {
  burst_->explodeInterval = 1.5f;
  burst_->Trigger(2, from_, to_);
  Run(2.9);
  EXPECT_EQ(landed_, 1);
  EXPECT_EQ(completed_, 0);
  Run(1.6);
  EXPECT_EQ(landed_, 2);
  EXPECT_EQ(completed_, 1);
}

TEST_F(CurrencyBurst, CanBeStoppedAndRestartedInACallback) {
  burst_->explodeInterval = 0;
  onLanding_ = [this] { burst_->Stop(); };
  burst_->Trigger(5, from_, to_);
  Run(2);
  EXPECT_EQ(landed_, 1);
  EXPECT_EQ(completed_, 0);
  EXPECT_EQ(Swelling(), 1);

  onLanding_ = [this] {
    if (landed_ == 2) burst_->Trigger(9);
  };
  burst_->Trigger(4);
  Run(3);
  EXPECT_EQ(landed_, 2 + 9);
  EXPECT_EQ(completed_, 1);

  onLanding_ = [this] {
    if (landed_ != 12) return;
    CallAfter(burst_, Seconds(0.05), [this] {
      burst_->target = from_;
      burst_->Trigger(1);
    });
  };
  burst_->Trigger(1);
  Run(3);
  EXPECT_EQ(Swelling(), 1) << "only the icons that land at this target may make it pulse";
}

TEST_F(CurrencyBurst, ContinuesWhenItIsShownAgain) {
  for (const int hiddenAfter : {0, 1}) {  // in flight; while the target swells
    landed_ = completed_ = 0;
    burst_->Trigger(1, from_, to_);
    Run(0.3);
    while (landed_ < hiddenAfter) Run(0.01);
    burst_->Object().SetActive(false);
    EXPECT_EQ(Swelling(), 1);
    Run(2);
    EXPECT_EQ(completed_, 0);
    burst_->Object().SetActive(true);
    Run(2);
    EXPECT_EQ(landed_, 1);
    EXPECT_EQ(completed_, 1);
    EXPECT_EQ(Swelling(), 1);
  }
}

TEST_F(CurrencyBurst, CompletesOnlyWhileItIsShown) {
  onLanding_ = [this] { burst_->Object().SetActive(false); };
  burst_->Trigger(1, from_, to_);
  Run(2);
  EXPECT_EQ(landed_, 1);
  EXPECT_EQ(completed_, 0);
  burst_->Object().SetActive(true);
  Run(0.1);
  EXPECT_EQ(completed_, 1);
}

TEST_F(CurrencyBurst, NeedsASourceAndATarget) {
  const LogCapture log;
  burst_->Trigger(3, to_);
  Run(2);
  EXPECT_TRUE(log.Has("source or the target is missing"));
  EXPECT_EQ(landed_, 0);
}

}  // namespace
}  // namespace game
