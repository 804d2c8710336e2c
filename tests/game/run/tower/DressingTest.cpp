// Components that decorate the scene of the run, and small helper classes.
#include "engine/platform/Device.h"
#include "engine/render/Particles.h"
#include "game/common/config/LookConfigs.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/config/TowerConfigs.h"
#include "game/run/hud/PreStartScreen.h"
#include "game/run/hud/UI.h"
#include "game/run/obstacles/PlatformBounceController.h"
#include "game/run/tower/ClassicBackgroundParticles.h"
#include "game/run/tower/EndlessGenerator.h"
#include "game/run/tower/GameBackgroundABHandler.h"
#include "tests/game/run/ball/BallTest.h"

namespace game {
namespace {
using testing::ElementsAre;
using DressingTest = BallTest;

TEST_F(DressingTest, TheChargeEffectHasTheColoursOfTheBall) {
  Material& paint = Material::Named("ball").Copy("paint");
  paint.SetColor("_SpecColor", {1, 0, 0, 1});
  paint.SetColor("_MidColor", {0, 1, 0, 1});
  mc& ball = AddBall([&](mc& made) {
    made.mcMat = paint;
    made.feverCharging = made.Object().AddChild("Charge").Add<Particles>();
    made.feverCharging->SetStyle({.colors = {Color::White, Color::Clear}});
    made.feverCharging->Object().AddChild("Glow").Add<Particles>().SetStyle({.color = {1, 1, 1, 0.3f}});
  });
  ball.UpdateFeverParticles(true, false);
  const ParticleStyle& charge = ball.feverCharging->Style();
  EXPECT_TRUE(charge.colors.empty());
  EXPECT_EQ(charge.color, (Color{1, 0, 0, 1}));
  EXPECT_EQ(charge.endColor, (Color{0, 1, 0, 0}));
  EXPECT_EQ(charge.opaque, 0.8f);
  const auto effects = ball.feverCharging->Object().FindAllBelow<Particles>();
  EXPECT_EQ(effects[1]->Style().color, (Color{0, 1, 0, 0.3f}));
}

TEST_F(DressingTest, RingsBounceMoreForAWhileAfterABoost) {
  mc& ball = AddBall();
  PlatformBounceController& bounce = AddObject("Bounce").Add<PlatformBounceController>();
  Run(1);
  ball.isInBoost = true;
  EXPECT_EQ(bounce.GetForceFactor(), 1) << "the tuning does not enable a stronger bounce";
  const ConfigOverride on(BallNewAnimationConfig{.NewBouncingPlatforms = true});
  EXPECT_EQ(bounce.GetForceFactor(), 10);
  ball.isInBoost = false;
  Run(0.6);
  EXPECT_EQ(bounce.GetForceFactor(), 10);
  Run(0.2);
  EXPECT_EQ(bounce.GetForceFactor(), 1);
}

TEST_F(DressingTest, SnowFallsBeforeTheBackgroundAndStarsInTheEndlessMode) {
  const ConfigOverride index(GameBackgroundConfig{.Index = 2});
  const ConfigOverride endless(EndlessModeConfig{.IsEnabled = true});
  GameObject& object = AddObject("Background");
  object.SetActive(false);
  GameBackgroundABHandler& background = object.Add<GameBackgroundABHandler>();
  background.backgrounds = {AddObject("Night"), nullptr, AddObject("Day")};
  for (Ref<Particles>* drift : {&background.snowParticles, &background.starsParticles}) {
    *drift = AddObject("Drift").Add<Particles>();
    (*drift)->SetStyle({.rate = 5, .loops = true});
  }
  const auto drifting = [&] {
    return std::pair(background.snowParticles->IsAlive(), background.starsParticles->IsAlive());
  };
  object.SetActive(true);
  EXPECT_FALSE(background.backgrounds[0]->IsActive());
  EXPECT_TRUE(background.backgrounds[2]->IsActive());

  PreStartScreen& choice = AddObject("Choice").Add<PreStartScreen>();
  UI& ui = AddObject("UI").Add<UI>();
  Run(0.02);
  EXPECT_EQ(drifting(), std::pair(true, false));
  choice.DoSliderAnim();
  Run(0.3);
  EXPECT_FALSE(EndlessGenerator::IsSelected())
      << "the choice is not connected to the HUD yet, so it must have no effect";
  ui.preStartScreen = choice;
  EndlessGenerator::OnStateChanged.Raise();
  Run(0.02);
  EXPECT_EQ(drifting(), std::pair(false, true));
  choice.DoSliderAnim();
  Run(0.3);
  EXPECT_EQ(drifting(), std::pair(true, false));
}

TEST_F(DressingTest, TheConfigurationReducesBackgroundParticles) {
  GameObject& object = AddObject("Motes");
  Particles& motes = object.Add<Particles>();
  motes.SetStyle({.color = {1, 0.5f, 0, 1}, .colors = {{0, 1, 0, 1}}, .rate = 7});
  const ConfigOverride on(
      ImprovedGraphicsConfig{.ClassicBgParticlesEnabled = true, .BgParticleAlpha = 0.2f, .BgParticleRate = 3});
  object.Add<ClassicBackgroundParticles>();
  Run(0.02);
  EXPECT_EQ(motes.Style().color, (Color{1, 0.5f, 0, 0.2f}));
  EXPECT_THAT(motes.Style().colors, ElementsAre(Color{0, 1, 0, 0.2f}));
  EXPECT_EQ(motes.Style().rate, 3);
}

}  // namespace
}  // namespace game
