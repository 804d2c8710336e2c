// Particles and trails, tested without a window.
#include <gtest/gtest.h>

#include "engine/Loop.h"
#include "engine/platform/Clock.h"
#include "engine/render/Effects.h"
#include "engine/render/Particles.h"
#include "engine/render/Trail.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

using namespace engine;
using base::Vec3;

namespace {
class EffectsTest : public testing::Test {
 protected:
  ~EffectsTest() override {
    Clock::SetTimeScale(1);
    Loop::Quit();
  }
  static void Run(float seconds) {
    for (float time = 0; time < seconds - 0.001f; time += 0.02f) Loop::RunFrame(0.02);
  }
  std::size_t CountSprites() {
    effects.Gather({{0, 0, -20}, {}, 60, 0.5f});
    return effects.sprites.size();
  }
  Effects effects;
};

TEST_F(EffectsTest, ParticlesOfABurstFallAndEnd) {
  GameObject& object = Scenes::Active().AddObject("Burst");
  Particles& parent = object.Add<Particles>();
  parent.SetStyle({.speed = 0, .gravity = 10, .lifetime = 1, .burst = 20});
  Particles& child = object.AddChild("Child").Add<Particles>();
  child.SetStyle({.lifetime = 3, .burst = 5});
  EXPECT_FALSE(parent.IsAlive());
  parent.Play();
  EXPECT_EQ(CountSprites(), 25u);
  Run(0.5f);
  CountSprites();
  EXPECT_NEAR(effects.sprites[0].center.y, -1.3f, 0.1f);
  Run(0.6f);
  EXPECT_EQ(CountSprites(), 5u);
  EXPECT_TRUE(parent.IsAlive()) << "the effect is alive while particles of its child are";
  parent.Clear();
  EXPECT_FALSE(parent.IsAlive());
  EXPECT_EQ(CountSprites(), 0u);
}

TEST_F(EffectsTest, AStreamOfParticlesContinuesUntilItIsStopped) {
  Particles& stream = Scenes::Active().AddObject("Stream").Add<Particles>();
  stream.SetStyle({.lifetime = 0.5f, .rate = 100, .loops = true});
  stream.Play();
  Run(3);
  EXPECT_NEAR(static_cast<double>(CountSprites()), 42, 10);
  stream.Stop();
  EXPECT_TRUE(stream.IsAlive());
  Run(0.6f);
  EXPECT_FALSE(stream.IsAlive());
}

TEST_F(EffectsTest, OnlyRealTimeParticlesContinueDuringAPause) {
  for (const bool realTime : {false, true}) {
    Particles& particles = Scenes::Active().AddObject("Particles").Add<Particles>();
    particles.SetStyle({.lifetime = 0.3f, .burst = 3, .realTime = realTime});
    particles.Play();
  }
  Clock::SetTimeScale(0);
  Run(0.5f);
  EXPECT_EQ(CountSprites(), 3u);
}

TEST_F(EffectsTest, AnEffectCanStayWithItsMovingObject) {
  for (const bool follows : {false, true}) {
    GameObject& object = Scenes::Active().AddObject("Ball", {.position = {8, 0, 0}});
    Particles& flash = object.Add<Particles>();
    flash.SetStyle({.speed = 0, .burst = 1, .follows = follows});
    flash.Play();
    Run(0.1f);
    object.Place().SetPosition({0, -5, 8});
    Run(0.1f);
    EXPECT_EQ(flash.Points().at(0), follows ? Vec3(0, -5, 8) : Vec3(8, 0, 0));
  }
}

TEST_F(EffectsTest, ATrailShowsTheLatestWayOfItsObject) {
  GameObject& ball = Scenes::Active().AddObject("Ball");
  Trail& trail = ball.Add<Trail>();
  trail.SetSeconds(0.2f);
  for (int i = 0; i < 20; ++i) {
    ball.Place().SetPosition({0, static_cast<float>(-i), 0});
    Run(0.02f);
  }
  EXPECT_NEAR(static_cast<double>(trail.Points().size()), 10, 1);
  EXPECT_EQ(trail.Points().back(), (Vec3{0, -19, 0}));
  CountSprites();
  EXPECT_EQ(effects.ribbons.size(), (trail.Points().size() - 1) * 6);
  EXPECT_NEAR((effects.ribbons[0].position - effects.ribbons[1].position).Length(), 1, 0.01f)
      << "the ribbon must be as wide as the trail";
  trail.SetEmitting(false);
  trail.Clear();
  Run(0.02f);
  EXPECT_TRUE(trail.Points().empty());
}
}  // namespace
