// Pictures that are partly visible, or stretched between their corners.
#include <gtest/gtest.h>

#include "Screen.h"
#include "base/SharedTask.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Picture.h"

using namespace engine;
using base::Vec2;

namespace {
class FillTest : public testing::Test {
 protected:
  FillTest() : object(Scenes::Active().AddObject("Canvas")), area(object.Add<Canvas>().Area()) {}
  ~FillTest() override { object.Destroy(); }

  // '#' for white points.
  std::string Seen(const std::vector<Vec2>& points) {
    for (int frame = 0; frame < 2; ++frame) {  // pictures appear a frame later
      screen.Clear(base::Color::Black);
      Interface::LayOut();
      Interface::AskForPictures();
      Interface::Draw();
      base::StepTasks(0.05);
    }
    const gl::Pixels picture = screen.Save("fill");
    std::string seen;
    for (const Vec2 point : points) {
      const auto x = static_cast<std::size_t>((540 + point.x) / 5), y = static_cast<std::size_t>((960 - point.y) / 5);
      const char red = picture.bytes[(y * static_cast<std::size_t>(picture.width) + x) * 4];
      seen += static_cast<unsigned char>(red) > 128 ? '#' : '.';
    }
    return seen;
  }
  Screen screen{216, 384};
  GameObject& object;
  Rect& area;
};

TEST_F(FillTest, FillsClockwiseOrToTheRight) {
  Picture& picture = area.AddChild<Picture>("Gauge", Layout::Center({400, 400}));
  const std::vector<Vec2> quarters = {{100, 100}, {100, -100}, {-100, -100}, {-100, 100}};  // clockwise from the top
  const struct {
    bool round;
    float fill;
    const char* seen;
  } cases[] = {{true, 1, "####"}, {true, 0.75f, "###."}, {true, 0.26f, "#..."},
               {true, 0, "...."}, {false, 0.5f, "..##"}, {false, 1, "####"}};
  for (const char* sprite : {"", "sprites/disc"}) {
    picture.SetSprite(sprite);
    for (const auto& [round, fill, seen] : cases) {
      picture.SetFilling(round ? Picture::Filling::Clockwise : Picture::Filling::Right);
      picture.SetFill(fill);
      EXPECT_EQ(Seen(quarters), seen) << sprite << " " << round << " " << fill;
    }
  }
}

TEST_F(FillTest, ARoundPictureStaysRoundWhenPartlyFilled) {
  Picture& picture = area.AddChild<Picture>("Gauge", Layout::Center({400, 400}));
  picture.SetRounding(200);
  picture.SetFilling(Picture::Filling::Clockwise);
  picture.SetFill(0.75f);
  EXPECT_EQ(Seen({{100, 100}, {180, 180}, {180, -180}, {-100, 100}}), "#...");
}

TEST_F(FillTest, OverlappingGlowsAddTheirLight) {
  for (int light = 0; light < 2; ++light) {
    Picture& picture = area.AddChild<Picture>("Light", Layout::Center({400, 400}, {light * 200.0f, 0}));
    picture.SetColor(base::Color{0.3f, 0.3f, 0.3f});
    picture.SetGlows(true);
  }
  EXPECT_EQ(Seen({{-100, 0}, {100, 0}, {300, 0}}), ".#.")
      << "the picture must be bright only where both lights overlap";
}

TEST_F(FillTest, SetLookCopiesTheGlow) {
  Picture& light = area.AddChild<Picture>("Light", Layout::Center({400, 400}));
  light.SetColor(base::Color{0.3f, 0.3f, 0.3f});
  light.SetGlows(true);
  area.AddChild<Picture>("Copy", Layout::Center({400, 400}, {200, 0})).SetLook(light);
  EXPECT_EQ(Seen({{-100, 0}, {100, 0}, {300, 0}}), ".#.")
      << "the picture must be bright only where both lights overlap";
}

TEST_F(FillTest, ABorderKeepsTheCornersOfAStretchedPicture) {
  Picture& picture = area.AddChild<Picture>("Pill", Layout::Center({900, 128}));
  picture.SetSprite("sprites/disc");
  const std::vector<Vec2> points = {{0, 0}, {340, 50}, {-340, -50}, {430, 48}};
  EXPECT_EQ(Seen(points), "#...") << "the corners must form an ellipse";
  picture.SetBorder(128);
  EXPECT_EQ(Seen(points), "###.") << "the middle between the round ends must be filled";
}
}  // namespace
