#include "scenes/startup/HomeScenes.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Brush.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/kits/Orders.h"
#include "game/ui/NavBarManager.h"

namespace scenes {
using namespace game;

namespace {

Routine BuildNavBar(Scene& scene) {
  GameObject& object = scene.AddObject("Navigation bar");
  object.Add<Canvas>().SetOrder(CanvasOrder::NavBar);
  object.Add<NavBarManager>().bar = object.Add<Group>();
  co_return;
}

}  // namespace

void PaintSky(Brush& brush, Vec2 size) {
  brush.Box({}, size, {.top = Color::Hex("4A6BFF"), .bottom = Color::Hex("BFF1FF")});
  const Color disc = Color::White.WithAlpha(0.1f);
  for (const float share : {0.34f, 0.48f, 0.63f}) {
    const float radius = size.x * share;
    const Vec2 middle{size.x / 2, size.y * 0.56f}, half{radius, radius};
    brush.Box(middle - half, middle + half, {.top = disc, .bottom = disc, .rounding = radius});
  }
}

void AddHomeScenes(Scenes& list) { list.Add("NavBar", BuildNavBar); }

}  // namespace scenes
