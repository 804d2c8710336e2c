// The texture with all pictures of the interface.
#include <gtest/gtest.h>

#include "Screen.h"
#include "base/Random.h"
#include "base/SharedTask.h"
#include "engine/ui/SpriteAtlas.h"

using namespace engine;
using base::Vec2;

namespace {
void AddSquare(const std::string& name, int width, char value) {
  SpriteAtlas::Shared().AddDrawn(name, width, [=] {
    return gl::Pixels{width, width, std::string(static_cast<std::size_t>(width * width * 4), value)};
  });
}
std::string AddSquare(int number, char value) {
  const std::string name = "square " + std::to_string(number);
  AddSquare(name, 40 + number * 97 % 600, value);
  return name;
}

// Draws all pictures over each other.
bool IsWhite(const Screen& screen, const std::vector<std::string>& names) {
  ShapeList list;
  Brush& brush = list.Begin(1);
  for (const std::string& name : names) brush.Picture({}, {200, 200}, *Sprite::Named(name), {});
  const ShapeList::Placed all{.element = 1};
  list.AskForPictures(&all, 1);
  SpriteAtlas::Shared().DrawWaiting();
  screen.Clear(base::Color::Black);
  list.Draw(&all, 1, {1080, 1920});
  return screen.Save("ready").bytes[(939 * 540 + 20) * 4] == '\xff';
}

// No picture may show parts of a former picture at its place or of a neighbour, even if it is drawn small or large.
TEST(AtlasTest, PicturesShowNothingOfTheirNeighbours) {
  const Screen screen(540, 960);
  gl::loadsAll = false;
  base::Random random(1);
  ShapeList list;
  std::vector<const Sprite*> white, clear;
  for (int i = 0; i < 60; ++i) white.push_back(Sprite::Named(AddSquare(i, '\xff')));
  for (int i = 60; i < 90; ++i) clear.push_back(Sprite::Named(AddSquare(i, '\0')));
  for (int frame = 0; frame < 12; ++frame) {
    Brush& brush = list.Begin(1);
    const auto draw = [&](const std::vector<const Sprite*>& from, int count, float x) {
      for (int i = 0; i < count; ++i) {
        const Sprite& sprite = *from[static_cast<std::size_t>(random.Below(static_cast<int>(from.size())))];
        const Vec2 corner{x, 90.0f * static_cast<float>(i)};
        brush.Picture(corner, corner + sprite.size * (random.Below(8) == 0 ? 1.3f : 1 / 3.5f), sprite, {});
      }
    };
    draw(white, 12, 600);
    draw(clear, 8, 100);
    const ShapeList::Placed all{.element = 1};
    list.AskForPictures(&all, 1);
    SpriteAtlas::Shared().DrawWaiting();
    screen.Clear(base::Color::Black);
    screen.Draw(list, {all});
    const gl::Pixels picture = screen.Save("apart");
    for (int y = 0; y < picture.height; ++y) {
      for (int x = 0; x < 290; ++x) {
        const auto at = static_cast<std::size_t>((y * picture.width + x) * 4);
        ASSERT_EQ(picture.bytes[at], 0) << "frame " << frame << " at " << x << " " << y;
      }
    }
  }
}

// Pictures are read in the background. Until a picture is ready, the former content of its place must not be visible.
TEST(AtlasTest, APictureIsInvisibleUntilItIsRead) {
  const Screen screen(540, 960);
  base::StepTasks(0);
  gl::loadsAll = false;
  const std::vector<std::string> others = {"a", "b", "c", "d", "e", "f"};  // fills all available space
  for (const std::string& name : others) AddSquare(name, 990, '\xff');
  EXPECT_TRUE(IsWhite(screen, others));
  gl::loadsAll = true;
  const auto square = [] { return gl::Pixels{600, 600, std::string(600 * 600 * 4, '\xff')}; };
  for (const auto add : {&SpriteAtlas::AddDrawn, &SpriteAtlas::AddPainted}) {
    const std::string name = add == &SpriteAtlas::AddDrawn ? "drawn" : "painted";
    (SpriteAtlas::Shared().*add)(name, 600, square);
    EXPECT_FALSE(IsWhite(screen, {name})) << name;
    base::StepTasks(0);
    EXPECT_TRUE(IsWhite(screen, {name})) << name;
  }
}

// A large picture needs small ones to move, such as an open chest among coins.
TEST(AtlasTest, VisiblePicturesStayWhenTheyMoveForALargeOne) {
  const Screen screen(540, 960);
  base::StepTasks(0);
  gl::loadsAll = false;
  const auto add = [](const std::string& name, int width, char value) {
    AddSquare(name, width, value);
    return name;
  };
  IsWhite(screen, {add("whole width", 2000, '\0'), add("below it", 990, '\0'), add("beside that", 990, '\0')});
  std::vector<std::string> inTheMiddle;
  for (int i = 0; i < 12; ++i) {  // four rows of three
    const std::string name = add("in a row " + std::to_string(i), 600, i % 3 == 1 ? '\xff' : '\0');
    IsWhite(screen, {name});
    if (i % 3 == 1) inTheMiddle.push_back(name);
  }
  gl::loadsAll = true;
  inTheMiddle.push_back(add("large", 990, '\0'));
  EXPECT_TRUE(IsWhite(screen, inTheMiddle));
}

// One picture is drawn in each frame: visible ones must be first.
TEST(AtlasTest, VisiblePicturesAreDrawnFirstInANewContext) {
  {
    const Screen screen(540, 960);
    base::StepTasks(0);
    gl::loadsAll = false;
    std::vector<std::string> others;
    for (int i = 0; i < 9; ++i) others.push_back(AddSquare(i, '\xff'));
    IsWhite(screen, others);
    AddSquare("in sight", 300, '\xff');
    ASSERT_TRUE(IsWhite(screen, {"in sight"}));
  }
  const Screen screen(540, 960);
  IsWhite(screen, {"in sight"});
  base::StepTasks(0);
  EXPECT_TRUE(IsWhite(screen, {"in sight"}));
  EXPECT_FALSE(SpriteAtlas::Shared().IsWaiting());
}

// Happens on a screen that has become wider.
TEST(AtlasTest, APictureThatIsAddedAgainLargerIsDrawnWhole) {
  const Screen screen(540, 960);
  gl::loadsAll = false;
  ShapeList list;
  const auto isWhiteAt = [&](int place) {
    const Sprite& sprite = *Sprite::Named("portrait");
    list.Begin(1).Picture({}, sprite.size, sprite, {});
    const ShapeList::Placed all{.element = 1};
    list.AskForPictures(&all, 1);
    SpriteAtlas::Shared().DrawWaiting();
    screen.Clear(base::Color::Black);
    screen.Draw(list, {all});
    const gl::Pixels picture = screen.Save("larger");
    const int row = picture.height - 1 - place;
    return picture.bytes[static_cast<std::size_t>((row * picture.width + place) * 4)] == '\xff';
  };
  AddSquare("portrait", 100, '\xff');
  EXPECT_TRUE(isWhiteAt(20));
  EXPECT_FALSE(isWhiteAt(300));
  AddSquare("portrait", 800, '\xff');
  EXPECT_TRUE(isWhiteAt(300));
}
}  // namespace
