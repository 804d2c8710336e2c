// Draws a tower off screen and looks at the picture. The pictures stay in /tmp for people to look at.
#include <gtest/gtest.h>

#include "Tower.h"
#include "engine/Loop.h"
#include "engine/platform/Window.h"
#include "engine/render/Gl.h"
#include "engine/render/Graphics.h"

using namespace engine;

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
  tower::AddFiveRings();
  tower::AddTrunk();
  tower::AddBall(1.7f + 5.2f);
  tower::AddSplat({0.1f, 0, -8.7f}, 8.6f, 0);
  tower::AddSplat({8.3f, 0, 3.6f}, 7.4f, 1);
  tower::AddSplat({-8.6f, 0, 3.2f}, 7.4f, 2);
  Graphics::LightRun({.ball = {0, 6.9f, -8.6f}, .ballRadius = 1.7f, .height = 0});
  Loop::RunFrame(0.02);
  Graphics::SavePicture("/tmp/render-run.png");
}
}  // namespace
