// Draws off screen. The pictures stay in /tmp, for people to look at too.
#include <gtest/gtest.h>

#include "engine/platform/Window.h"
#include "engine/render/Gl.h"
#include "engine/render/Target.h"
#include "engine/ui/Brush.h"
#include "engine/ui/TextBlock.h"

using namespace engine;
using base::Color;
using base::Vec2;

namespace {
TEST(PaintTest, First) {
  Window::Open("test", 1080, 1920, true);
  {
    ShapeList list;
    Brush& brush = list.Begin(1);
    brush.Box(
        {100, 100}, {600, 400},
        {.top = Color::Hex("FFD33D"), .bottom = Color::Hex("FF9A16"), .rounding = 60, .light = 0.5f, .shade = 0.1f});
    brush.Picture({100, 500}, {400, 800}, *Sprite::Named("icons/coin!"));
    TextBlock text;
    text.Set("Hello <color=#FF0000>World</color>", {.font = "Fredoka_700Bold", .size = 100, .outline = 8, .drop = 6},
             {1080, 200});
    brush.Text({0, 900}, text, Color::White);
    Target target(1080, 1920, true);
    target.Draw();
    glViewport(0, 0, 1080, 1920);
    glClearColor(.9f, .9f, 1, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    const ShapeList::Placed placed{.element = 1};
    list.Draw(&placed, 1, {1080, 1920});
    target.Resolve();
    gl::Pixels p{1080, 1920, std::string(1080 * 1920 * 4, 0)};
    glBindFramebuffer(GL_READ_FRAMEBUFFER, target.Readable());
    glReadPixels(0, 0, 1080, 1920, GL_RGBA, GL_UNSIGNED_BYTE, p.bytes.data());
    for (std::size_t y = 0; y < 960; ++y)
      std::swap_ranges(&p.bytes[y * 4320], &p.bytes[y * 4320 + 4320], &p.bytes[(1919 - y) * 4320]);
    gl::WritePicture("/tmp/paint-first.png", p);
  }
  Window::Close();
}
}  // namespace
