/*
 * Shows a round button near the edge of the screen while its target is out of sight, with an arrow
 * turned towards it. Each late frame, after the camera has moved, the target is projected to the
 * screen, and the button is hidden when the place is visible or there is none. Otherwise the
 * button is moved, its arrow turned, and Show starts a tween if the visibility has changed.
 */
#include "scenes/worldmap/map/MapBubble.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Canvas.h"
#include "game/kits/CanvasPlace.h"
#include "game/kits/Orders.h"
#include "game/meta/worldmap/WorldV3CameraController.h"
#include "scenes/kit/Kit.h"

namespace scenes {
using namespace game;

int MapBubble::LateOrder() const { return LateMove::AfterCamera; }

// Resetting the flag matters: were it still true, Show(true) would return at once and the bubble
// would stay inactive.
void MapBubble::OnDisabled() {
  StopTweens(bubble->Place());
  bubble->SetActive(isVisible_ = false);
}

// What lies behind the eye is seen upside down.
static Vec2 MirroredToEdge(Vec2 part) {
  constexpr Vec2 middle{0.5f, 0.5f};
  constexpr float outside = 0.6f;
  const Vec2 way = middle - part;
  // Puts the longer axis 0.6 from the middle, just outside the screen: (0.7, 0.5) becomes (-0.1,
  // 0.5).
  return middle + way * (outside / std::max({std::abs(way.x), std::abs(way.y), 0.001f}));
}

void MapBubble::OnLateFrame() {
  const auto eye = WorldV3CameraController::Instance();
  const std::optional<Vec2> place = eye ? target() : std::nullopt;
  if (!place) return Show(false);
  const Vec3 seen = eye->Get<Camera>()->ToScreen({place->x, place->y, 0});
  const Vec2 screen = Window::Size();
  Vec2 part{seen.x / screen.x, seen.y / screen.y};
  if (seen.z < 0) part = MirroredToEdge(part);
  const bool isOnScreen = part.x >= 0 && part.x <= 1 && part.y >= 0 && part.y <= 1;
  if (isOnScreen) return Show(false);
  const Vec2 canvas = Canvas::ScreenSize();
  // The button stays clear of the borders: a target at part.x = 1.4 puts it at 0.83 of the width.
  Vec2 here = {std::clamp(part.x, 0.17f, 0.83f) * canvas.x, std::clamp(part.y, 0.25f, 0.8f) * canvas.y};
  constexpr float room = 170;
  if (other && other->isVisible_ && (other->bubble->Get<Rect>()->Center() - here).Length() < room) here.y += room;
  // Measured from the final position, after making room, so that the arrow still points at the
  // target.
  const Vec2 way = Vec2{part.x * canvas.x, part.y * canvas.y} - here;
  Rect& area = *bubble->Get<Rect>();
  area.SetPosition(PositionAt(area, here));
  // The tip is above the middle at angle 0, so a target straight to the right needs -90 degrees.
  arrow->SetLocalRotation(Rotation::Euler(0, 0, std::atan2(-way.x, way.y) * 180 / std::numbers::pi_v<float>));
  Show(true);
}

void MapBubble::Show(bool isShown) {
  // Called each frame, but a tween starts only when the state changes.
  if (std::exchange(isVisible_, isShown) == isShown) return;
  Transform& place = bubble->Place();
  StopTweens(place);
  if (isShown) {
    bubble->SetActive(true);
    SpringUp(place, 0.25f).Play(this);
    return;
  }
  Sequence()
      .Then(place.ScaleTo(0, 0.25f).Ease(Ease::InBack))
      .Call([this] { bubble->SetActive(isVisible_); })
      .Play(this);
}

MapBubbleParts AddMapBubble(Rect& screen, const std::string& name) {
  constexpr float width = 124;
  // Sits on the screen's object and not on the button, so it keeps running while the button is
  // inactive.
  MapBubble& bubble = screen.Object().Add<MapBubble>();
  Button& button = screen.AddChild<Button>(name, {.from = {0, 0}, .to = {0, 0}, .size = {width, width}});
  Rect& area = button.Area();
  Rect& arrow = area.AddPanel("Arrow", Layout::Center({width, width}));
  arrow.AddChild<Drawing>("Tip", Layout::Center({52, 52}, {0, 54})).SetPainter([](Brush& brush, Vec2 size) {
    brush.Box({}, size, {.rounding = 12, .turn = 45});
  });
  kit::AddPicture(area, "Ring", Layout::Fill(), "").SetRounding(width / 2);
  Rect& face = area.AddPanel("Face", Layout::Fill(9));
  bubble.bubble = area.Object();
  bubble.arrow = arrow.Place();
  area.Object().SetActive(false);
  return {bubble, button, face};
}

}  // namespace scenes
