// Draws a tower off screen and looks at the picture. The pictures stay in /tmp for people to look at.
#include <gtest/gtest.h>

#include "Tower.h"
#include "engine/Loop.h"
#include "engine/platform/Window.h"
#include "engine/render/Gl.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/render/Trail.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

using namespace engine;
using base::Color;
using base::Vec3;

namespace {
class PictureTest : public testing::Test {
 protected:
  static void Open(int width, int height) {
    Window::Open("test", width, height, true);
    Graphics::Open();
  }
  ~PictureTest() override {
    Loop::Quit();
    Window::Close();
  }
};

TEST_F(PictureTest, TowerOfARun) {
  Open(1080, 1920);
  tower::AddCamera(1.7f);
  tower::AddRings();
  tower::AddTrunk();
  tower::AddSplat({0.1f, 0, -8.7f}, 8.6f, 0);
  tower::AddSplat({8.3f, 0, 3.6f}, 7.4f, 1);
  tower::AddSplat({-8.6f, 0, 3.2f}, 7.4f, 2);
  GameObject& ball = tower::AddBall(21.7f);
  Trail& trail = ball.Add<Trail>();
  trail.SetWidth(1.7f * 1.9f);
  trail.SetColor(Material::Named("ball").Color("_MidColor"));
  trail.SetSeconds(0.2f);
  GameObject& drops =
      Scenes::Active().AddObject("Drops", {.position = {0, 0.2f, -8.7f}, .rotation = base::Rotation::Euler(-90, 0, 0)});
  Particles& particles = drops.Add<Particles>();
  particles.SetStyle({.picture = "drop",
                      .color = Material::Named("ball").Color("_MidColor"),
                      .endColor = Material::Named("ball").Color("_MidColor"),
                      .size = 0.68f,
                      .endSize = 0.3f,
                      .speed = 19,
                      .spread = 50,
                      .gravity = 85,
                      .lifetime = 0.45f,
                      .burst = 8});
  particles.Play();
  for (int i = 0; i < 10; ++i) {
    ball.Place().SetPosition(ball.Place().Position() - Vec3{0, 1.48f, 0});
    Graphics::LightRun({.ball = ball.Place().Position(), .ballRadius = 1.7f, .height = 0});
    Graphics::SetDrawing(i == 9);
    Loop::RunFrame(1 / 60.0);
  }
  Graphics::SavePicture("/tmp/render-run.png");
  std::printf("%d calls, %d triangles\n", Graphics::FrameCounts().drawCalls, Graphics::FrameCounts().triangles);
}

TEST_F(PictureTest, Fever) {
  Open(1080, 1920);
  tower::AddCamera(-0.5f);
  tower::AddRings(true);
  tower::AddTrunk();
  GameObject& ball = tower::AddBall(-0.5f);
  Renderer& flame = ball.AddChild("Flame").Add<Renderer>();
  flame.SetMesh(Mesh::Named("quad"));
  flame.SetMaterial(Material::Named("flame"));
  GameObject& sparks =
      Scenes::Active().AddObject("Sparks", {.position = {0, 0, -8.7f}, .rotation = base::Rotation::Euler(-90, 0, 0)});
  Particles& particles = sparks.Add<Particles>();
  particles.SetStyle({.picture = "drop",
                      .colors = {Color::Hex("FFF3B0"), Color::Hex("FFB13A")},
                      .size = 0.3f,
                      .endSize = 0.2f,
                      .speed = 50,
                      .spread = 180,
                      .lifetime = 0.35f,
                      .burst = 70,
                      .streak = 0.05f,
                      .shines = true});
  particles.Play();
  for (int i = 0; i < 10; ++i) {
    Graphics::LightRun({.ball = ball.Place().Position(), .ballRadius = 1.7f, .height = -2.2f, .fever = 1});
    Graphics::SetDrawing(i == 9);
    Loop::RunFrame(1 / 60.0);
  }
  Graphics::SavePicture("/tmp/render-fever.png");
  std::printf("%d calls, %d triangles\n", Graphics::FrameCounts().drawCalls, Graphics::FrameCounts().triangles);
}
}  // namespace
