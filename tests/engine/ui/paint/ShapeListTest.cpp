// What a ShapeList keeps, and where it draws.
#include <gtest/gtest.h>

#include "Screen.h"
#include "engine/ui/TextBlock.h"

static thread_local int allocations = 0;
void* operator new(std::size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void* operator new(std::size_t size, const std::nothrow_t&) noexcept { return std::malloc(size); }  // for the driver
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

using namespace engine;
using base::Color;
using base::Vec2;

namespace {
const Color RED{1, 0, 0}, GREEN{0, 1, 0}, BLUE{0, 0, 1};

class ShapeListTest : public testing::Test {
 protected:
  void Square(int element, Vec2 from, Vec2 to, Color color) {
    list.Begin(element).Box(from, to, {.top = color, .bottom = color});
  }
  // The colours at these canvas points, as letters.
  std::string Seen(const std::vector<ShapeList::Placed>& elements, const std::vector<Vec2>& points) {
    screen.Clear(Color::Black);
    screen.Draw(list, elements);
    const gl::Pixels picture = screen.Save("shapes");
    std::string seen;
    for (const Vec2 point : points) {
      const auto x = static_cast<std::size_t>(point.x / 10), y = static_cast<std::size_t>((1920 - point.y) / 10);
      const auto part = [&](std::size_t i) {
        return static_cast<unsigned char>(picture.bytes[(y * static_cast<std::size_t>(picture.width) + x) * 4 + i]);
      };
      seen += part(0) > 200 ? 'r' : part(1) > 200 ? 'g' : part(2) > 200 ? 'b' : part(0) > 100 ? 'h' : '.';
    }
    return seen;
  }
  Screen screen{108, 192};
  ShapeList list;
};

TEST_F(ShapeListTest, ElementsAreDrawnWhereTheyArePlaced) {
  Square(1, {0, 0}, {100, 100}, RED);
  const std::vector<Vec2> points = {{50, 50}, {350, 350}, {450, 450}, {250, 350}};
  const struct {
    ShapeList::Placed placed;
    const char* seen;
  } cases[] = {
      {{.element = 1}, "r..."},
      {{.element = 1, .plane = {.origin = {300, 300}}}, ".r.."},
      {{.element = 1, .plane = {{2, 0}, {0, 2}, {300, 300}}}, ".rr."},
      {{.element = 1, .plane = {{0, 1}, {-1, 0}, {300, 300}}}, "...r"},  // a quarter turn to the left
      {{.element = 1, .alpha = 0.5f}, "h..."},
      {{.element = 1, .plane = {{2, 0}, {0, 2}, {300, 300}}, .maskFrom = {400, 0}}, "..r."},
      {{.element = 2}, "...."},
  };
  for (const auto& [placed, seen] : cases) EXPECT_EQ(Seen({placed}, points), seen);
}

TEST_F(ShapeListTest, AChangedElementReplacesItsEarlierShapes) {
  Square(1, {0, 0}, {100, 100}, RED);
  Square(2, {0, 0}, {200, 100}, GREEN);
  Square(3, {200, 0}, {300, 100}, BLUE);
  const std::vector<Vec2> points = {{50, 50}, {150, 50}, {250, 50}};
  const std::vector<ShapeList::Placed> all = {{.element = 2}, {.element = 1}, {.element = 3}};
  EXPECT_EQ(Seen(all, points), "rgb");
  EXPECT_EQ(Seen({all[1], all[0], all[2]}, points), "ggb") << "a changed order must be drawn";
  EXPECT_EQ(Seen(all, points), "rgb");
  Square(1, {0, 0}, {100, 100}, BLUE);
  EXPECT_EQ(Seen(all, points), "bgb") << "a changed colour must be drawn";
  list.Begin(1);
  EXPECT_EQ(Seen(all, points), "ggb") << "an element without shapes must not be drawn";
  Brush& brush = list.Begin(1);
  for (const float x : {0.0f, 100.0f}) brush.Box({x, 0}, {x + 100, 100}, {.top = RED, .bottom = RED});
  EXPECT_EQ(Seen(all, points), "rrb") << "an added shape must be drawn";
  list.Forget(1);
  EXPECT_EQ(Seen(all, points), "ggb");
  EXPECT_EQ(Seen({}, points), "...");
}

// The world is not drawn in the reported area. Reporting too much would leave a gap.
TEST_F(ShapeListTest, HiddenFootIsTheHeightBelowWhichABarHidesTheWorld) {
  const BoxStyle plain, round{.rounding = 50};
  const Vec2 from{-60, -300}, to{1140, 200};
  const struct {
    const char* what;
    Vec2 from, to;
    BoxStyle style;
    ShapeList::Placed placed;
    float foot;
  } cases[] = {{"a bar", from, to, plain, {}, 200},
               {"its corners lie outside", from, to, round, {}, 200},
               {"they do not", {0, -300}, {1080, 200}, round, {}, 0},
               {"it has come halfway", from, to, plain, {.plane = {.origin = {0, -100}}}, 100},
               {"it fades in", from, to, plain, {.alpha = 0.9f}, 0},
               {"too narrow", from, {1000, 200}, plain, {}, 0},
               {"over an advert", {-60, 50}, to, plain, {}, 0},
               {"glass", from, to, {.top = Color::White.WithAlpha(0.5f)}, {}, 0},
               {"a shadow", from, to, {.softness = 20}, {}, 0},
               {"cut off", from, to, plain, {.maskTo = {1080, 150}}, 150},
               {"the ground of a popup", from, to, {.blurs = true}, {}, 0}};
  for (const auto& [what, low, high, style, placed, foot] : cases) {
    list.Begin(0).Box(low, high, style);
    EXPECT_EQ(list.HiddenFoot(&placed, 1, {1080, 1920}), foot) << what;
  }
  list.Begin(0).Box({0, 0}, {1080, 1920}, {.blurs = true});
  list.Begin(1).Box(from, to, plain);
  const ShapeList::Placed both[] = {{.element = 0}, {.element = 1}};
  EXPECT_EQ(list.HiddenFoot(both, 2, {1080, 1920}), 0)
      << "a popup below the bar shows the blurred world, so the bar hides nothing";
}

TEST_F(ShapeListTest, FramesAllocateNothingAfterTheFirstOnes) {
  constexpr int elements = 60;
  std::vector<ShapeList::Placed> placed;
  for (int i = 0; i < elements; ++i) {
    Square(i, {0, 0}, {50, 50}, RED);
    placed.push_back({.element = i});
  }
  TextBlock score;
  const TextStyle style{.font = "Fredoka_700Bold", .outline = 4};
  const std::string texts[] = {"1,204", "1,205"};
  const auto draw = [&](int frame) {
    score.Set(texts[frame % 2], style, {400, 100});
    list.Begin(7).Text({}, score, Color::White);
    placed[3].plane.origin.x = static_cast<float>(frame);
    list.Draw(placed.data(), elements, {1080, 1920});
  };
  for (int frame = 0; frame < 4; ++frame) draw(frame);
  const int before = allocations;
  for (int frame = 4; frame < 20; ++frame) draw(frame);
  EXPECT_EQ(allocations, before);
}
}  // namespace
