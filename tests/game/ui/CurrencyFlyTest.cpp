#include "engine/ui/Canvas.h"
#include "game/ui/CurrencyFlyFx.h"
#include "tests/game/kits/KitTest.h"

namespace game {
namespace {

TEST(CurrencyFly, SendsFewCoinsForMuch) {
  CurrencyFlyAnimationConfig config;
  EXPECT_EQ(config.GetParticleCount(0), 0);
  EXPECT_EQ(config.GetParticleCount(1), 1);
  EXPECT_EQ(config.GetParticleCount(500), 20);
  config.amountPerParticle = 5;
  EXPECT_EQ(config.GetParticleCount(7), 2);
}

class CoinFlight : public KitTest {
 protected:
  CoinFlight() {
    Rect& screen = AddObject("Canvas").Add<Canvas>().Area();
    from = screen.AddPanel("From", Layout::Bottom({10, 10}, 0));
    to = screen.AddPanel("To", Layout::Top({10, 10}, 0));
    fly = screen.AddPanel("Coins", Layout::Fill()).Object().Add<CurrencyFlyFx>();
    fly->_defaultConfig.visual.texture = "icons/coin";
  }
  int Play(std::int64_t amount) {
    return fly->Play(*from, *to, amount,
                     {.onFirstHit = [this] { ++first; },
                      .onParticleHit = [this](int landed, int) { landings.push_back(landed); },
                      .onComplete = [this] { ++completed; }});
  }

  Ref<Rect> from, to;
  Ref<CurrencyFlyFx> fly;
  std::vector<int> landings;
  int first = 0, completed = 0;
};

TEST_F(CoinFlight, TellsOfEachArrival) {
  EXPECT_EQ(Play(3), 3);
  Run(0.5);
  EXPECT_EQ(first, 0);
  Run(1.5);
  EXPECT_THAT(landings, testing::ElementsAre(1, 2, 3));
  EXPECT_EQ(first, 1);
  EXPECT_EQ(completed, 1);
  EXPECT_NEAR(to->Place().Scale().x, 1, 1e-4);  // was punched
  Play(0);
  EXPECT_EQ(completed, 2);
}

TEST_F(CoinFlight, StopsWithoutAWord) {
  Play(3);
  Run(0.3);
  fly->StopAll();
  Run(2);
  EXPECT_EQ(first + completed, 0);
}

}  // namespace
}  // namespace game
