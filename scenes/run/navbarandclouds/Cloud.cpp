#include "engine/scene/GameObject.h"
#include "engine/ui/Brush.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Picture.h"
#include "game/common/helpers/Orders.h"
#include "scenes/run/navbarandclouds/NavBarTemplates.h"

namespace scenes {
using namespace base;
using engine::BoxStyle;
using engine::Brush;

// Rows of round clouds, each in front of the row above and shifted by half a cloud.
void PaintCloud(Brush& brush, Vec2 size) {
  constexpr float step = 340, row = 200, overhang = 110;
  const BoxStyle puff{.top = Color::Hex("FFFFFF"), .bottom = Color::Hex("C9C2F8")};
  brush.Box({0, 0}, size, {.top = Color::Hex("FFFFFF"), .bottom = Color::Hex("C9C2F8")});
  int number = 0;
  for (float y = size.y + row; y > -row; y -= row, ++number) {
    const float shift = number % 2 == 0 ? 0 : step / 2;
    for (float x = -overhang + shift; x < size.x + overhang; x += step) {
      const float wave = std::sin(x * 0.013f + static_cast<float>(number) * 2.4f);
      const float radius = 255 + 50 * wave;
      BoxStyle style = puff;
      style.rounding = radius;
      brush.Box(Vec2{x, y} - Vec2{radius, radius}, Vec2{x, y} + Vec2{radius, radius}, style);
    }
  }
}

engine::Drawing& AddCloudBank(engine::GameObject& object) {
  engine::Canvas& canvas = object.Add<engine::Canvas>();
  canvas.SetOrder(game::CanvasOrder::Clouds);
  engine::Drawing& cloud = canvas.Area().AddChild<engine::Drawing>("Bank", engine::Layout::Fill());
  cloud.SetPainter(PaintCloud);
  cloud.SetTakesTouches(true);
  cloud.Area().SetPosition({2200, 0});
  return cloud;
}

}  // namespace scenes
