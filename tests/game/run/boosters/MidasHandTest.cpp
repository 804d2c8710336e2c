/*
 * Follows the effects of the midas hand over time: coins on the rings of a tower, a flashing ring
 * colour, swinging ring sizes and the coin counter. UseBooster starts the effects, which go on
 * over many frames. The tests therefore run to a chosen moment, change the scene or use the hand
 * again, and check the state after the effects have ended.
 */
#include "game/run/boosters/MidasHandBoostManager.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/hud/CoinView.h"
#include "game/run/tower/Base.h"
#include "tests/game/run/ball/BallTest.h"

namespace game {
namespace {

TEST_F(BallTest, AReviveLosesNoCoinOfTheMidasHand) {
  // The hand creates its coins from this template under the tower. They carry the template's name,
  // by which they are counted below.
  Templates().Add("Coin", [](GameObject&) {});
  mc& ball = AddBall();
  GameObject& object = AddObject("Tower");
  Base& tower = object.Add<Base>();
  Run(0.02);
  const auto addRing = [&] { return Ref<GameObject>(object.AddChild("Ring")); };
  tower.platforms = {addRing(), addRing(), addRing(), addRing()};
  MidasHandBoostManager& hand = AddObject("Hand").Add<MidasHandBoostManager>();
  hand.platformMat = Material::Named("plain");
  hand.midasRing = Template::Named("Coin");
  const auto coins = [&] {
    return std::ranges::count_if(object.Place().Children(),
                                 [](const auto& one) { return one->Object().Name() == "Coin"; });
  };
  hand.UseBooster();
  Run(1.1);
  ASSERT_EQ(coins(), 1);
  // Inserting at the front moves each waiting ring up by one index while the hand is still at
  // work. Progress kept as a bare index would then point to the wrong ring.
  tower.platforms.insert(tower.platforms.begin(), addRing());  // the block that a revive adds
  ball.currentPlatformId = 2;
  Run(2);
  EXPECT_EQ(coins(), 4);
}

TEST_F(BallTest, TheMidasHandRestoresTheRingColourUnlessItWasChanged) {
  MidasHandBoostManager& hand = AddObject("Hand").Add<MidasHandBoostManager>();
  // The colour is changed on a copy, so that the shared material stays as it is for other tests.
  hand.platformMat = Material::Named("plain").Copy("rings");
  hand.platformGoldColor = Color::Hex("E0921C");
  hand.flashingSpeed = 0.5f;
  const auto colour = [&] { return hand.platformMat->Color("_ColorMain"); };
  hand.platformMat->SetColor("_ColorMain", Color::Black);
  hand.UseBooster();
  Run(1.5);
  EXPECT_NE(colour(), Color::Black);
  Run(1);
  EXPECT_EQ(colour(), Color::Black);

  hand.UseBooster();
  Run(1.3);
  // The colour is changed from outside while the hand is still flashing. At the end, the hand may
  // restore black only if nobody else has set a colour meanwhile, so white has to stay.
  hand.platformMat->SetColor("_ColorMain", Color::White);
  Run(1.2);
  EXPECT_EQ(colour(), Color::White);
}

TEST_F(BallTest, RingsKeepTheirSizeAfterTwoOverlappingMidasHands) {
  AddBall();
  GameObject& object = AddObject("Tower");
  Base& tower = object.Add<Base>();
  Run(0.02);
  for (int i = 0; i < 4; ++i) tower.platforms.push_back(object.AddChild("Ring"));
  MidasHandBoostManager& hand = AddObject("Hand").Add<MidasHandBoostManager>();
  hand.scaleSpeed = 3;
  const auto size = [&] { return tower.platforms[3]->Place().Scale().x; };
  hand.UseBooster();
  Run(1.9);
  // The ring must be away from its normal size at this moment. The second use would otherwise not
  // show whether a size in mid-swing is mistaken for the normal one.
  EXPECT_GT(std::abs(size() - 1), 0.01f);
  hand.UseBooster();
  Run(6);
  EXPECT_NEAR(size(), 1, 1e-3);
}

TEST_F(BallTest, TheMidasHandSwingsRingsExceptThoseWhereTheBallMayLand) {
  for (const auto& [atRest, first] : {std::pair(0, 0), {2, 2}}) {
    GameObject& object = AddObject("Tower");
    Base& tower = object.Add<Base>();
    Run(0.02);
    for (int i = 0; i < 17; ++i) tower.platforms.push_back(object.AddChild("Ring"));
    MidasHandBoostManager& hand = AddObject("Hand").Add<MidasHandBoostManager>();
    hand.ringsAtRest = atRest;
    hand.delay = 0;
    hand.UseBooster();
    Run(1.2);
    for (int i = 0; i < 17; ++i) {
      const Vec3 size = tower.platforms.at(static_cast<std::size_t>(i))->Place().Scale();
      // The swing ends at ring 14 in both cases. Two rings at rest therefore shorten the range
      // from 0 to 14 down to 2 to 14, instead of moving it further down.
      EXPECT_EQ(size != Vec3(1, 1, 1), i >= first && i < 15) << i;
    }
    hand.Object().Destroy();
    object.Destroy();
  }
}

TEST_F(BallTest, TheMidasHandShowsTheCoinCounter) {
  CoinView& purse = AddObject("Purse").Add<CoinView>();
  Run(0.5);
  FSMManager::onGamePhaseChanged.Raise(GamePhase::MAIN_MENU, GamePhase::GAME);
  Run(0.5);
  // The counter must be hidden first, or its being visible at the end would prove nothing.
  ASSERT_FALSE(purse.Object().IsActive());
  MidasHandBoostManager& hand = AddObject("Hand").Add<MidasHandBoostManager>();
  hand.platformMat = Material::Named("plain");
  hand.UseBooster();
  Run(1.1);
  EXPECT_TRUE(purse.isVisible());
}

}  // namespace
}  // namespace game
