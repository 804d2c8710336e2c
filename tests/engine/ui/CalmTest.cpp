// Which screens may rest while the player does not touch them.
#include <gtest/gtest.h>

#include <functional>

#include "engine/Loop.h"
#include "engine/platform/Clock.h"
#include "engine/render/Graphics.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"

using namespace engine;
using base::Color;
using base::Vec2;

namespace {
// Runs `change` in each frame for two seconds. Returns how long the screen has been calm. The ball of the level behind
// the screen always moves.
double SecondsOfRest(const std::function<void(int frame)>& change) {
  for (int i = 0; i < 120; ++i) {
    change(i);
    Graphics::LightRun({});
    Loop::RunFrame(1.0 / 60);
  }
  return Graphics::CalmFor();
}

struct Page : testing::Test {
  GameObject& object = Scenes::Active().AddObject("Canvas");
  Rect& screen = object.Add<Canvas>().SafeArea();
  Drawing& ground = screen.AddChild<Drawing>("Ground", Layout::Fill(-500));
  Picture& rays = screen.AddChild<Picture>("Rays", Layout::Center({3000, 3000}));
  Picture& sign = screen.AddChild<Picture>("Sign", Layout::Center({150, 150}, {0, 300}));
  Label& text = screen.AddChild<Label>("Text", Layout::Center({700, 150}, {0, -300}));
  Page() {
    rays.SetColor(Color::White.WithAlpha(0.2f));
    ground.SetPainter(
        [](Brush& brush, Vec2 size) { brush.Box({}, size, {.top = Color::White, .bottom = Color::White}); });
  }
  ~Page() override { object.Destroy(); }
};
}  // namespace

TEST_F(Page, MayRestWhileOnlyDecorationsMove) {
  EXPECT_GT(SecondsOfRest([](int) {}), 1.5);
  EXPECT_GT(SecondsOfRest([&](int i) { sign.Place().SetScale(0.1f * static_cast<float>(i % 10)); }), 1.5) << "sparkles";
  EXPECT_GT(SecondsOfRest([&](int) { rays.Place().Turn(base::Vec3::Forward, 0.1f); }), 1.5)
      << "rays that turn slowly count as rest";
  EXPECT_GT(SecondsOfRest([&](int i) { text.SetText(std::to_string(i)); }), 1.5) << "a clock";
  EXPECT_GT(SecondsOfRest([&](int i) { sign.SetSprite(i % 2 == 0 ? "icons/coin" : "icons/star"); }), 1.5) << "a ball";
}

TEST_F(Page, StaysCalmUnderACountdown) {
  const double before = SecondsOfRest([](int) {});
  for (int second = 0; second < 5; ++second) {
    Clock::StandStill(1);
    ground.Repaint();
    sign.Area().SetPosition({static_cast<float>(10 * (second % 2)), 300});  // beside a text that has become wider
    Graphics::LightRun({});
    Loop::RunFrame(1e-5);
  }
  EXPECT_GE(Graphics::CalmFor(), before);
}

TEST_F(Page, MayNotRestDuringImportantMovements) {
  EXPECT_LT(SecondsOfRest([&](int) { sign.Place().Turn(base::Vec3::Forward, 4); }), 0.1)
      << "a loading sign that turns fast must not count as rest";
  EXPECT_LT(SecondsOfRest([&](int i) { sign.SetFill(static_cast<float>(i) / 120); }), 0.1)
      << "a filling bar must not count as rest";
  EXPECT_LT(SecondsOfRest([&](int i) { sign.Area().SetPosition({static_cast<float>(5 * i), 0}); }), 0.1)
      << "a moving picture must not count as rest";
  ground.Object().Add<Group>().SetAlpha(0.9f);
  EXPECT_LT(SecondsOfRest([](int) {}), 0.1) << "a visible level must not count as rest";
}
