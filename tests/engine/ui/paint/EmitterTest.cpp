// Where pieces visibly start and land.
#include <gtest/gtest.h>

#include <algorithm>

#include "Screen.h"
#include "base/SharedTask.h"
#include "engine/Loop.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Emitter.h"
#include "engine/ui/Interface.h"

using namespace engine;
using base::Vec2;

namespace {
// The bounds of all bright pixels, in canvas units.
struct Seen {
  Vec2 from = {1080, 1920}, to;
};

Seen Draw(const Screen& screen) {
  screen.Clear(base::Color::Black);
  Interface::AskForPictures();
  base::StepTasks(0);
  Interface::Draw();
  const gl::Pixels picture = screen.Save("emitter");
  Seen seen;
  for (int i = 0; i < picture.width * picture.height; ++i) {
    if (static_cast<unsigned char>(picture.bytes[static_cast<std::size_t>(i) * 4]) < 128) continue;
    const Vec2 at = Vec2{i % picture.width + 0.5f, picture.height - i / picture.width - 0.5f} * 4;
    seen.from = {std::min(seen.from.x, at.x), std::min(seen.from.y, at.y)};
    seen.to = {std::max(seen.to.x, at.x), std::max(seen.to.y, at.y)};
  }
  return seen;
}

class EmitterPicture : public testing::Test {
 protected:
  ~EmitterPicture() override {
    canvas_.Destroy();
    Loop::RunFrame(0.01);
  }
  // All pieces at once, at their start.
  Seen Play(EmitterMotion motion) {
    motion.emitDuration = 0;
    motion.circleRadius = 200;
    motion.lifetime = {9, 9};
    motion.startSpeed = {};
    motion.startSize = {20, 20};
    motion.sizeOverLifetime = {{{0, 1}}};
    coins_.Play(100, {500, 700}, motion, {.texture = "sprites/disc"});
    coins_.SetTarget({300, 1500}, {400, 100});
    Loop::RunFrame(0.01);
    return Draw(screen_);
  }
  static void ExpectAround(Vec2 middle, Vec2 reach, const Seen& seen, int number) {
    EXPECT_NEAR(seen.from.x, middle.x - reach.x, 20) << number;
    EXPECT_NEAR(seen.to.x, middle.x + reach.x, 20) << number;
    EXPECT_NEAR(seen.from.y, middle.y - reach.y, 20) << number;
    EXPECT_NEAR(seen.to.y, middle.y + reach.y, 20) << number;
  }

  const Screen screen_{270, 480};
  GameObject& canvas_ = Scenes::Active().AddObject("Canvas");
  Emitter& coins_ = canvas_.Add<Canvas>().Area().AddChild<Emitter>("Coins", Layout::Fill());
};

TEST_F(EmitterPicture, PiecesStartInTheShapeAroundTheirSource) {
  const Vec2 reaches[] = {{}, {200, 200}, {200, 200}, {200, 0}};  // point, circle, rectangle, line
  for (int shape = 0; shape < 4; ++shape) {
    const EmitterMotion motion = {.shape = static_cast<EmitterMotion::Shape>(shape),
                                  .spread = EmitterMotion::Spread::Uniform};
    ExpectAround({500, 700}, reaches[shape], Play(motion), shape);
  }
}

TEST_F(EmitterPicture, PiecesLandInTheMiddleOrOnTheWholeTarget) {
  const Vec2 reaches[] = {{}, {200, 50}};  // pivot, surface
  for (int type = 0; type < 2; ++type) {
    const EmitterMotion motion = {.attractorType = static_cast<EmitterMotion::AttractorType>(type),
                                  .attractorLerp = {{{0, 1}}}};
    ExpectAround({300, 1500}, reaches[type], Play(motion), type);
  }
}
}  // namespace
