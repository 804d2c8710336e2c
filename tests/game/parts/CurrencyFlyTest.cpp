#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "game/parts/vibration/HapticController.h"
#include "game/parts/widgets/CurrencyFlyFx.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {
using testing::ElementsAre;

TEST(CurrencyFly, LimitsTheNumberOfCoins) {
  struct Case {
    std::int64_t amount;
    int amountPerParticle, count;
  };
  for (const Case& one :
       {Case{-3, 1, 0}, Case{0, 1, 0}, Case{1, 1, 1}, Case{7, 5, 2}, Case{500, 1, 20}, Case{INT64_MAX, 2, 20}}) {
    CurrencyFlyAnimationConfig config;
    config.amountPerParticle = one.amountPerParticle;
    EXPECT_EQ(config.GetParticleCount(one.amount), one.count) << one.amount;
  }
}

class CoinFlight : public KitTest {
 protected:
  CoinFlight() {
    from_ = screen_.AddPanel("From", Layout::Bottom({10, 10}, 0));
    to_ = screen_.AddPanel("To", Layout::Top({10, 10}, 0));
    fly_ = screen_.AddPanel("Coins", Layout::Fill()).Object().Add<CurrencyFlyFx>();
    fly_->defaultConfig.visual.texture = "icons/coin";
  }
  int Play(std::int64_t amount) {
    const auto land = [this](int landed, int) {
      landings_.push_back(landed);
      if (onLanding_) onLanding_();
    };
    return fly_->Play(
        from_, to_, amount,
        {.onFirstHit = [this] { ++first_; }, .onParticleHit = land, .onComplete = [this] { ++completed_; }});
  }

  Rect& screen_ = AddObject("Canvas").Add<Canvas>().Area();
  Ref<Rect> from_, to_;
  Ref<CurrencyFlyFx> fly_;
  std::function<void()> onLanding_;
  std::vector<int> landings_;
  int first_ = 0, completed_ = 0;
};

TEST_F(CoinFlight, CallsBackForEachArrival) {
  EXPECT_EQ(Play(3), 3);
  Run(0.5);
  EXPECT_EQ(first_, 0);
  Run(1.5);
  EXPECT_THAT(landings_, ElementsAre(1, 2, 3));
  EXPECT_EQ(first_, 1);
  EXPECT_EQ(completed_, 1);
  EXPECT_FALSE(fly_->IsPlaying());
}

TEST_F(CoinFlight, CallsBackAlsoWhenNothingCanFly) {
  EXPECT_EQ(Play(0), 0);
  EXPECT_EQ(completed_, 1);
  to_->Object().Destroy();
  EXPECT_EQ(Play(5), 0);
  EXPECT_EQ(first_, 2);
  EXPECT_EQ(completed_, 2);
}

TEST_F(CoinFlight, CountsDestroyedCoinsAsLanded) {
  Play(3);
  Run(0.3);
  fly_->FindBelow<Emitter>()->Object().Destroy();
  Run(0.1);
  EXPECT_THAT(landings_, ElementsAre(3));
  EXPECT_EQ(first_, 1);
  EXPECT_EQ(completed_, 1);
}

// The counter must show the whole amount in the end, and the panel must close.
TEST_F(CoinFlight, CallsTheOtherCallbacksWhenTheFirstOneThrows) {
  const auto fail = [] { throw std::runtime_error("no such sound"); };
  const auto land = [this](int landed, int) { landings_.push_back(landed); };
  const CurrencyFlyOptions calls = {.onFirstHit = fail, .onParticleHit = land, .onComplete = [this] { ++completed_; }};
  fly_->Play(from_, to_, 1, calls);
  Run(2);
  EXPECT_THAT(landings_, ElementsAre(1));
  EXPECT_EQ(completed_, 1);
  fly_->Play(from_, to_, 0, calls);
  EXPECT_EQ(completed_, 2);
  fly_->Play(from_, to_, 3, calls);
  fly_->FindBelow<Emitter>()->Object().Destroy();
  Run(0.1);
  EXPECT_THAT(landings_, ElementsAre(1, 3));
  EXPECT_EQ(completed_, 3);
}

TEST_F(CoinFlight, ALandingCallbackMayStopAndRestartIt) {
  onLanding_ = [this] {
    if (landings_.size() > 1) return;
    fly_->StopAll();
    Play(2);
  };
  Play(20);
  Play(20);
  Run(4);
  EXPECT_THAT(landings_, ElementsAre(1, 1, 2));
  EXPECT_EQ(completed_, 1);
}

TEST_F(CoinFlight, PunchesItsTargetWithoutChangingItsSize) {
  CurrencyFlyFx& other = screen_.AddPanel("Letters", Layout::Fill()).Object().Add<CurrencyFlyFx>();
  other.defaultConfig = fly_->defaultConfig;
  Play(20);
  Play(20);
  other.Play(from_, to_, 20);
  float largest = 1;
  for (int i = 0; i < 300; ++i) {
    Run(0.01);
    largest = std::max(largest, to_->Place().Scale().x);
  }
  EXPECT_GT(largest, 1.05f);
  EXPECT_LT(largest, 1.16f);
  EXPECT_NEAR(to_->Place().Scale().x, 1, 1e-5f);
}

TEST_F(CoinFlight, PlaysOneHapticWhenAllCoinsLandTogether) {
  AddObject("Haptics").Add<HapticController>();
  int haptics = 0;
  const Subscription played = HapticController::Played.Add([&](HapticPreset) { ++haptics; });
  TapticManager::SetHapticsEnabled(true);
  fly_->defaultConfig.lifetime = {1, 1};
  fly_->defaultConfig.emitDuration = 0.04f;
  Play(20);
  Run(2);
  EXPECT_EQ(landings_.size(), 20u);
  EXPECT_EQ(haptics, 1);

  fly_->Play(from_, to_, 20, {.onFirstHit = [this] { fly_->StopAll(); }});
  Run(2);
  EXPECT_EQ(haptics, 2) << "the first coin must be felt, although its callback stops the flight";
  HapticController::Played.Remove(played);
}

}  // namespace
}  // namespace game
