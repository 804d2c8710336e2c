/*
 * Checks the stack of bonus platforms at the end of a level and the celebration effects. AddStack
 * fills the lists of a BonusEndController and calls Create, which gives the platforms their
 * values, heights and colours. StartSequence then makes them appear, while other tests break, pass
 * or highlight single platforms. The number of platforms in play comes from a stored preference
 * that FullComplete raises, so its cached value is discarded around each test.
 */
#include "engine/physics/Collider.h"
#include "engine/render/LetterMesh.h"
#include "engine/render/Particles.h"
#include "game/common/config/LevelEndConfigs.h"
#include "game/common/config/LookConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/run/finish/BonusEndController.h"
#include "game/run/finish/BonusEndMultiplierLabels.h"
#include "game/run/finish/BonusEndPlatformView.h"
#include "game/run/finish/LevelCelebrationController.h"
#include "game/run/finish/LevelFinishFeelEvents.h"
#include "tests/game/run/ball/BallTest.h"

namespace game {
namespace {
using testing::ElementsAre;

class BonusEndTest : public BallTest {
 protected:
  // The stored count outlives a controller. Without this, a test that completes the stack would
  // give later tests more platforms.
  BonusEndTest() { PlayerPrefsKeys::BONUSEND_PLATFORMS.Invalidate(); }
  ~BonusEndTest() override { PlayerPrefsKeys::BONUSEND_PLATFORMS.Invalidate(); }

  static BonusEndController& AddStack(int count) {
    BonusEndController& stack = AddObject("Stack").Add<BonusEndController>();
    for (int i = 0; i < count; ++i) {
      GameObject& platform = stack.Object().AddChild("Platform");
      platform.Add<Renderer>();
      // Platforms and Colors are filled in step, one colour for each platform, and both must be
      // complete before Create reads them.
      stack.Platforms.push_back(platform.Add<BonusEndPlatformView>());
      stack.Colors.push_back(Material::Named("ring"));
    }
    stack.Create({0, -100, 0});
    return stack;
  }
  // Returns the values of the platforms that are active in this level, from top to bottom.
  static std::vector<int> Values(const BonusEndController& stack) {
    std::vector<int> values;
    for (const Ref<BonusEndPlatformView>& platform : stack.Platforms) {
      if (platform->Active) values.push_back(platform->Value);
    }
    return values;
  }
  // The finishing platform is the last in the list even if some platforms before it are unused, so
  // its height tells how many are in play.
  static float HeightOfLast(const BonusEndController& stack) { return stack.Platforms.back()->Place().Position().y; }
};

TEST_F(BonusEndTest, PlatformValuesCountUp) {
  const BonusEndController& stack = AddStack(5);
  // The first platform has no value, and from then on the value is the index plus one. The
  // platforms are 20 units apart, so the fifth lies at -100 - 4 * 20 = -180.
  EXPECT_THAT(Values(stack), ElementsAre(0, 2, 3, 4, 5));
  EXPECT_EQ(HeightOfLast(stack), -180);
  EXPECT_TRUE(stack.Platforms.back()->isFinishPlatform);
  EXPECT_EQ(stack.Platforms[1]->PlatformColor, Material::Named("ring").Color("_ColorMain"));
  EXPECT_EQ(stack.Platforms.back()->PlatformColor, std::nullopt);
}

TEST_F(BonusEndTest, EachGoldenPlatformAddsMorePlatforms) {
  const ConfigOverride on(BonusEndProgress{.IsEnabled = true});
  BonusEndController& stack = AddStack(31);
  // Of the 31 platforms, six are in play: the usual five and a last one whose value is 11 above
  // the one before it. Five gaps of 20 units put the last at -200.
  EXPECT_THAT(Values(stack), ElementsAre(0, 2, 3, 4, 5, 16));
  EXPECT_EQ(HeightOfLast(stack), -200);
  stack.FullComplete();
  // FullComplete has raised the stored count by three. A new stack reads it and ends with 8 + 11 =
  // 19.
  EXPECT_THAT(Values(AddStack(31)), ElementsAre(0, 2, 3, 4, 5, 6, 7, 8, 19));
}

TEST_F(BonusEndTest, APlatformShowsItsValueFlatOrUpright) {
  for (const bool isFlat : {true, false}) {
    const ConfigOverride look(GraphicSettingsConfig{.bonusEndMultipliersOnPlatforms = isFlat});
    BonusEndPlatformView& platform = AddObject("Platform").Add<BonusEndPlatformView>();
    Renderer& flat = platform.Object().AddChild("Flat").Add<Renderer>();
    flat.Object().Add<BonusEndMultiplierPlatformLabel>().label = flat;
    Renderer& upright = platform.Object().AddChild("Upright").Add<Renderer>();
    upright.Object().Add<BonusEndMultiplierBillboardLabel>().labelOld = upright;
    const Ref<Renderer> kept = isFlat ? flat : upright, other = isFlat ? upright : flat;
    platform.Setup(5, Material::Named("ring"));
    // Setup destroys the label of the other style, which empties the reference to it. Hiding it
    // would not be enough for this check.
    EXPECT_FALSE(other);
    EXPECT_EQ(kept->ShownMesh(), Ref<Mesh>(LetterMesh("5x")));
    EXPECT_NE(kept->SharedMaterial(), Ref<Material>(Material::Named("ring")))
        << "letters must not get the material of the platform";
  }
}

TEST_F(BonusEndTest, AStoredCountOfZeroMeansTheDefaultCount) {
  const ConfigOverride on(BonusEndProgress{.IsEnabled = true});
  PlayerPrefsKeys::BONUSEND_PLATFORMS.Set(0);
  EXPECT_THAT(Values(AddStack(31)), ElementsAre(0, 2, 3, 4, 5, 16));
}

TEST_F(BonusEndTest, PlatformsAppearOneAfterAnother) {
  BonusEndController& stack = AddStack(4);
  stack.StartSequence();
  const auto shown = [&] {
    std::vector<bool> active;
    for (const Ref<BonusEndPlatformView>& platform : stack.Platforms) active.push_back(platform->Object().IsActive());
    return active;
  };
  // The first two platforms appear within the call itself, before a frame has run. The others
  // follow in turn, and the first leaves once the ball's way down is laid out.
  EXPECT_THAT(shown(), ElementsAre(true, true, false, false));
  Run(0.3);
  EXPECT_THAT(shown(), ElementsAre(true, true, true, false));
  Run(1);
  EXPECT_THAT(shown(), ElementsAre(false, true, true, true)) << "the first platform must disappear";
  EXPECT_EQ(stack.Platforms[1]->Place().Scale(), Vec3(1, 1, 1));
}

// If the platform broke here, it would be in pieces when it returns to its original size.
TEST_F(BonusEndTest, TheFirstPlatformVanishesAsAWhole) {
  mc& ball = AddBall();
  BonusEndController& stack = AddStack(4);
  GameObject& first = stack.Platforms.front()->Object();
  first.AddChild("Piece");
  stack.StartSequence();
  Run(0.5);
  // The first platform is shrinking at this moment. The request to break it must be ignored, so it
  // keeps its child and stays active.
  ball.ForceDestroyVisual(first, nullptr);
  EXPECT_EQ(first.Place().Children().size(), 1);
  EXPECT_TRUE(first.IsActive());
}

TEST_F(BonusEndTest, PlatformsInReachOfAFastBallAppearImmediately) {
  mc& ball = AddBall();
  BonusEndController& stack = AddStack(4);
  stack.popInReach = 45;
  ball.Place().SetPosition({0, -100, 0});
  const auto countAfter = [&](float velocity) {
    ball.m_rigidbody().SetVelocity({0, velocity, 0});
    stack.StartSequence();
    return std::ranges::count_if(stack.Platforms, [](const auto& platform) { return platform->Object().IsActive(); });
  };
  EXPECT_EQ(countAfter(60), 2) << "the ball still rises, so only the usual platforms appear";
  // The third platform lies 40 units below the ball, within the 45 of popInReach, while the fourth
  // lies 60 below. A falling ball therefore gets three platforms at once. No frame runs before the
  // count, so the timed sequence adds none.
  EXPECT_EQ(countAfter(-60), 3);
}

TEST_F(BonusEndTest, ThePiecesOfTheFirstPlatformFlyApartAndVanish) {
  GameObject& object = AddObject("Stack");
  object.SetActive(false);
  BonusEndController& stack = object.Add<BonusEndController>();
  GameObject& whole = object.AddChild("Whole");
  GameObject& broken = object.AddChild("Broken");
  // Colors stays empty here, so Create must not rely on having a colour for each platform.
  stack.Platforms = {whole.Add<BonusEndPlatformView>()};
  stack.InitialOriginalPlatformParent = whole;
  stack.InitialBrokenPlatformParent = broken;
  stack.blastRadius = 40;
  stack.pieceWeight = 9;
  const Ref<GameObject> left = broken.AddChild("Left", {.position = {-9, 0, 0}});
  const Ref<GameObject> right = broken.AddChild("Right", {.position = {9, 0, 0}});
  // The pieces start out kinematic, so breaking the platform has to release them before they can
  // fly.
  for (const Ref<GameObject>& piece : {left, right}) piece->Add<Body>().SetKinematic(true);
  // The object is activated after all its parts are assigned, because the controller hides the
  // broken platform when it starts.
  object.SetActive(true);
  EXPECT_FALSE(broken.IsActive());
  stack.Create({0, -100, 0});
  // Both kinds of impact are tried on the same platform, so a second call on one that is already
  // broken must do no harm.
  for (const bool isBigImpact : {false, true}) stack.BreakInitialPlatform(isBigImpact);
  EXPECT_FALSE(whole.IsActive());
  Run(0.5);
  // In half a second, each piece must move outwards from 9 to beyond 15 units, each to its own
  // side.
  EXPECT_LT(left->Place().Position().x, -15);
  EXPECT_GT(right->Place().Position().x, 15);
  Run(2);
  EXPECT_FALSE(left->IsActive() || right->IsActive());
}

TEST_F(BonusEndTest, APlatformIsReportedOnceWhenTheBallPassesTwice) {
  const ConfigOverride feel(VTL_LevelFinishFeelConfig{.enabled = true});
  const BonusEndController& stack = AddStack(3);
  std::vector<int> steps;
  LevelFinishFeelEvents::MultiplierStepped.Add(stack.Platforms[0].Get(), [&](int value) { steps.push_back(value); });
  for (const int index : {0, 1}) {
    SphereCollider& volume = stack.Platforms[static_cast<std::size_t>(index)]->Object().Add<SphereCollider>();
    // As triggers, the volumes notice the ball without stopping it, so one fall can pass both
    // platforms.
    volume.SetTrigger(true);
    volume.SetRadius(3);
    stack.Platforms[static_cast<std::size_t>(index)]->Object().SetActive(true);
  }
  GameObject& ball = AddObject("Ball", {.position = {0, -90, 0}});
  ball.Add<SphereCollider>();
  Body& body = ball.Add<Body>();
  for (int i = 0; i < 2; ++i) {
    ball.Place().SetPosition({0, -90, 0});
    body.SetVelocity({0, -60, 0});
    // At 60 units per second, the ball falls at least 48 units in 0.8 seconds. It passes the
    // platforms at -100 and -120 in each round.
    Run(0.8);
  }
  // The platform with the value 0 is not reported, and the one with the value 2 is reported in the
  // first round only.
  EXPECT_THAT(steps, ElementsAre(2));
}

TEST_F(BonusEndTest, TheWinningPlatformBlinksAndKeepsItsColour) {
  const ConfigOverride blinks(GraphicSettingsConfig{.bonusEndBlinkPlatform = true});
  const BonusEndController& stack = AddStack(3);
  BonusEndPlatformView& platform = *stack.Platforms[1];
  platform.Object().SetActive(true);
  const auto colors = [](const Material& material) {
    return std::pair(material.Color("_MidColor"), material.Color("_ColorMain"));  // the lit and the shaded colour
  };
  // The material is fetched anew on each call, since blinking may give the renderer a different
  // one.
  const auto shown = [&] { return colors(*platform.Get<Renderer>()->SharedMaterial()); };
  const auto own = shown();
  platform.Highlight();
  Run(0.2);
  EXPECT_EQ(shown(), std::pair(Color::White, Color::White));
  Run(0.1);
  // At this moment the platform may still show a blink colour. If the second highlight took that
  // as the colour to return to, the platform would keep it.
  platform.Highlight();  // starts from the platform's own colour again
  Run(2.1);
  EXPECT_EQ(shown(), own);
  EXPECT_EQ(colors(Material::Named("ring")), own) << "other platforms share this material, so it must not change";
}

TEST_F(BonusEndTest, ACelebrationIsRemovedAfterItsLastParticle) {
  // Templates are registered for the whole process, so the static variable makes sure that this
  // happens once even if the test is repeated.
  static const bool once = [] {
    Templates().Add("Test feast", [](GameObject& object) {
      object.Add<Particles>().SetStyle({.burst = 4});
      // This child would emit without end if it were active. Being inactive, it must not keep the
      // effect alive.
      GameObject& off = object.AddChild("Off");
      off.Add<Particles>().SetStyle({.rate = 4});
      off.SetActive(false);
    });
    Templates().Add("Test still", [](GameObject&) {});
    return true;
  }();
  EXPECT_TRUE(once);
  LevelCelebrationController& feast = AddObject("Tower").Add<LevelCelebrationController>();
  const auto heights = [&] {
    std::vector<float> all;
    for (const Transform* effect : feast.Place().Children()) all.push_back(effect->Position().y);
    return all;
  };
  feast.FinishReached({0, 5, 0}, true);
  EXPECT_THAT(heights(), ElementsAre()) << "there is no effect to show";
  feast.celebrationEffect = Template::Named("Test feast");
  feast.FinishReached({0, 5, 0}, true);
  feast.FinishReached({0, 5, 0}, false);
  feast.celebrationEffect = Template::Named("Test still");
  feast.BonusRewardReached({0, 0, 0});
  // A finish at height 5 puts the effect at -5 with the flag and at -10 without it, and the bonus
  // reward at height 0 puts it at -10. The effects are thus 10, 15 and 10 units below the given
  // places.
  EXPECT_THAT(heights(), ElementsAre(-5, -10, -10));
  Run(0.5);
  EXPECT_EQ(heights().size(), 3u);
  Run(3);
  EXPECT_THAT(heights(), ElementsAre(-10)) << "an effect without particles must stay, since its end is unknown";
  feast.ClearEffects();
  // The cleared effects may remain until the frame ends, so one frame is run before they are
  // counted.
  Run(0.01);
  EXPECT_THAT(heights(), ElementsAre());
}

}  // namespace
}  // namespace game
