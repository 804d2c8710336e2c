/*
 * Keeps a mark over its place on the map and sizes it with the camera. The work is done late in
 * the frame, after the camera has moved, and is left out while the view, the screen, the panel and
 * the mark's own animation are as before. A mark that gets too small, outgrows its country or lies
 * under the panel is scaled to 0 but stays active, so it can come back by itself.
 */
#include "scenes/worldmap/map/MapMark.h"

#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Rect.h"
#include "game/kits/CanvasPlace.h"
#include "game/kits/Orders.h"
#include "game/meta/worldmap/WorldV3CameraController.h"

namespace scenes {
using namespace game;

Vec2 MapMark::OnCanvas() const {
  return PointOnCanvas(*WorldV3CameraController::Instance()->Get<Camera>(), {place.x, place.y, -2});
}

Playback MapMark::Pop(float wanted, float delay) {
  // Starts from the present value, so a pop that interrupts another goes on without a jump.
  const Tween pop = Change(shown, wanted, 0.4f, [this](double now) { shown = static_cast<float>(now); });
  return pop.Ease(wanted > 0 ? Ease::OutBack : Ease::InBack).Delay(delay).Play(this);
}

int MapMark::LateOrder() const { return LateMove::AfterCamera; }

void MapMark::OnLateFrame() {
  const auto camera = WorldV3CameraController::Instance();
  if (!camera) return;
  const Vec2 screen = Window::Size();
  const bool hasPanel = panel && panel->Object().IsActiveInScene();
  // was_ begins at -1, which lets the first frame through.
  const bool isSame = shown == was_ && offset == wasAside_ && screen == screen_ && hasPanel == wasPanel_;
  if (camera->Place().Version() == view_ && isSame) return;
  view_ = camera->Place().Version();
  was_ = shown;
  wasAside_ = offset;
  screen_ = screen;
  wasPanel_ = hasPanel;
  const float scale = std::max(size * camera->GenericIndicatorScale, least);
  Rect& area = *Get<Rect>();
  area.SetPosition(PositionAt(area, OnCanvas() + offset));
  // The limits look at the scale without `shown`, so a mark that is just popping up is not taken
  // for one that is too small. IsCovered reads wasPanel_, which has to be set by now.
  Place().SetScale(scale < smallest || !FitsItsLand(scale) || IsCovered(scale) ? 0 : scale * shown);
}

bool MapMark::IsCovered(float scale) const {
  if (!wasPanel_) return false;
  const Vec2 away = OnCanvas() + offset + Vec2{0, raised * scale} - panel->Center();
  // Two boxes overlap when their centres are nearer than half their sizes together on both axes: a
  // mark 100 wide at scale 0.5 and a panel of 300 give 175.
  const Vec2 reach = (Get<Rect>()->Size() * scale + panel->Size()) * 0.5f;
  return std::abs(away.x) < reach.x && std::abs(away.y) < reach.y;
}

bool MapMark::FitsItsLand(float scale) const {
  if (land == 0) return true;
  const Camera& eye = *WorldV3CameraController::Instance()->Get<Camera>();
  // The reach of the country in canvas units, from two points projected on the ground. It shrinks
  // as the camera moves away.
  const float reach = PointOnCanvas(eye, {place.x + land, place.y, 0}).x - PointOnCanvas(eye, {place.x, place.y, 0}).x;
  return Get<Rect>()->Size().x * scale < reach;
}

}  // namespace scenes
