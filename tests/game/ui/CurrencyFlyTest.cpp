#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "game/kits/HapticController.h"
#include "game/ui/hud/CurrencyFlyFx.h"
#include "tests/game/kits/KitTest.h"

namespace game {
namespace {
using testing::ElementsAre;

TEST(CurrencyFly, SendsFewCoinsForMuch) {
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
    from = screen.AddPanel("From", Layout::Bottom({10, 10}, 0));
    to = screen.AddPanel("To", Layout::Top({10, 10}, 0));
    fly = screen.AddPanel("Coins", Layout::Fill()).Object().Add<CurrencyFlyFx>();
    fly->_defaultConfig.visual.texture = "icons/coin";
  }
  int Play(std::int64_t amount) {
    const auto land = [this](int landed, int) {
      landings.push_back(landed);
      if (onLanding) onLanding();
    };
    return fly->Play(from, to, amount,
                     {.onFirstHit = [this] { ++first; }, .onParticleHit = land, .onComplete = [this] { ++completed; }});
  }

  Rect& screen = AddObject("Canvas").Add<Canvas>().Area();
  Ref<Rect> from, to;
  Ref<CurrencyFlyFx> fly;
  std::function<void()> onLanding;
  std::vector<int> landings;
  int first = 0, completed = 0;
};

TEST_F(CoinFlight, TellsOfEachArrival) {
  EXPECT_EQ(Play(3), 3);
  Run(0.5);
  EXPECT_EQ(first, 0);
  Run(1.5);
  EXPECT_THAT(landings, ElementsAre(1, 2, 3));
  EXPECT_EQ(first, 1);
  EXPECT_EQ(completed, 1);
  EXPECT_FALSE(fly->IsPlaying());
}

TEST_F(CoinFlight, NeverLeavesItsCallerWaiting) {
  EXPECT_EQ(Play(0), 0);
  EXPECT_EQ(completed, 1);
  to->Object().Destroy();
  EXPECT_EQ(Play(5), 0);
  EXPECT_EQ(first, 2);
  EXPECT_EQ(completed, 2);
}

TEST_F(CoinFlight, CountsCoinsThatWereLost) {
  Play(3);
  Run(0.3);
  fly->FindBelow<Emitter>()->Object().Destroy();
  Run(0.1);
  EXPECT_THAT(landings, ElementsAre(3));
  EXPECT_EQ(first, 1);
  EXPECT_EQ(completed, 1);
}

TEST_F(CoinFlight, CanBeStoppedAndBegunAgainByALanding) {
  onLanding = [this] {
    if (landings.size() > 1) return;
    fly->StopAll();
    Play(2);
  };
  Play(20);
  Play(20);
  Run(4);
  EXPECT_THAT(landings, ElementsAre(1, 1, 2));
  EXPECT_EQ(completed, 1);
}

TEST_F(CoinFlight, PunchesItsTargetWithoutChangingIt) {
  CurrencyFlyFx& other = screen.AddPanel("Letters", Layout::Fill()).Object().Add<CurrencyFlyFx>();
  other._defaultConfig = fly->_defaultConfig;
  Play(20);
  Play(20);
  other.Play(from, to, 20);
  float largest = 1;
  for (int i = 0; i < 300; ++i) {
    Run(0.01);
    largest = std::max(largest, to->Place().Scale().x);
  }
  EXPECT_GT(largest, 1.05f);
  EXPECT_LT(largest, 1.16f);
  EXPECT_NEAR(to->Place().Scale().x, 1, 1e-5f);
}

TEST_F(CoinFlight, FeelsLikeOneHitWhenAllLandTogether) {
  AddObject("Haptics").Add<HapticController>();
  int haptics = 0;
  const Subscription played = HapticController::Played.Add([&](HapticPreset) { ++haptics; });
  TapticManager::SetHapticsEnabled(true);
  fly->_defaultConfig.lifetime = {1, 1};
  fly->_defaultConfig.emitDuration = 0.04f;
  Play(20);
  Run(2);
  EXPECT_EQ(landings.size(), 20u);
  EXPECT_EQ(haptics, 1);
  HapticController::Played.Remove(played);
}

}  // namespace
}  // namespace game
