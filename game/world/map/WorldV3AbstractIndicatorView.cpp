/*
 * Projects a place on the map to the canvas in each late frame and moves and scales the mark
 * there. The work is skipped while the camera, the place, the screen, the number of visible panels
 * and the animated scale are unchanged. SetVisible only animates a factor, which the next late
 * frame picks up. The final scale is 0 if the mark would be too small, larger than its country or
 * covered by a panel.
 */
#include "game/world/map/WorldV3AbstractIndicatorView.h"

#include <algorithm>
#include <utility>

#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Rect.h"
#include "game/common/helpers/CanvasPlace.h"
#include "game/common/helpers/Orders.h"
#include "game/world/map/WorldV3CameraController.h"

namespace game {

Vec2 WorldV3AbstractIndicatorView::OnCanvas() const {
  return PointOnCanvas(*WorldV3CameraController::Instance()->Get<Camera>(), InWorld());
}

void WorldV3AbstractIndicatorView::SetVisible(bool isVisible, bool instantly, float delay) {
  if (std::exchange(isVisible_, isVisible) == isVisible) return;
  StopTweens(this);
  const float wanted = isVisible ? 1 : 0;
  if (instantly) {
    visibilityScale_ = wanted;
    return;
  }
  // Growing starts from 0, which also keeps the mark hidden during the delay. Shrinking starts
  // from the present scale.
  if (isVisible) visibilityScale_ = 0;
  Change(visibilityScale_, wanted, 0.4f, [this](double now) { visibilityScale_ = static_cast<float>(now); })
      .Ease(isVisible ? Ease::OutBack : Ease::InBack)
      .Delay(delay)
      .Play(this);
}

// The projection needs the camera's position of this frame; otherwise marks would trail behind a
// moving camera.
int WorldV3AbstractIndicatorView::LateOrder() const { return LateMove::AfterCamera; }

void WorldV3AbstractIndicatorView::OnLateFrame() {
  const auto camera = WorldV3CameraController::Instance();
  if (!camera) return;
  const Vec2 screen = Window::Size();
  const float shown = visibilityScale_ * highlightScale_;
  const int panelsShown = CountPanels();
  const bool isThere = InWorld() == shownPlace_ && offset == shownOffset_;
  // Changes of size, least, smallest, land or raised are not noticed here. shown_ starts at -1, so
  // the first frame does the update.
  const bool isSame = shown == shown_ && isThere && screen == screen_ && panelsShown == panelsShown_;
  if (camera->Place().Version() == view_ && isSame) return;
  view_ = camera->Place().Version();
  shown_ = shown;
  shownPlace_ = InWorld();
  shownOffset_ = offset;
  screen_ = screen;
  // Must be stored before UpdateScale, since IsCovered returns early while this number is 0.
  panelsShown_ = panelsShown;
  Rect& area = *Get<Rect>();
  area.SetPosition(PositionAt(area, OnCanvas() + offset));
  UpdateScale();
}

void WorldV3AbstractIndicatorView::UpdateScale() { Place().SetScale(GetScale()); }

float WorldV3AbstractIndicatorView::GetScale() const {
  const float scale = std::max(size * WorldV3CameraController::Instance()->GenericIndicatorScale, least);
  // The limits are tested without the two animated factors, so a mark does not vanish halfway
  // through an animation. With size 1, a generic scale of 0.4 and least 0.5, the scale is 0.5:
  // hidden if smallest is 0.6, but 0.25 at half visibility if smallest is 0.3.
  return scale < smallest || !FitsItsLand(scale) || IsCovered(scale) ? 0 : scale * visibilityScale_ * highlightScale_;
}

static bool IsShown(const Ref<Rect>& panel) { return panel && panel->Object().IsActiveInScene(); }
int WorldV3AbstractIndicatorView::CountPanels() const {
  return static_cast<int>(std::ranges::count_if(panels, IsShown));
}
bool WorldV3AbstractIndicatorView::IsCovered(float scale) const {
  if (panelsShown_ == 0) return false;
  const Vec2 middle = OnCanvas() + offset + Vec2{0, raised * scale}, own = Get<Rect>()->Size() * scale;
  return std::ranges::any_of(panels, [&](const Ref<Rect>& panel) {
    if (!IsShown(panel)) return false;
    // Two boxes overlap if their middles are closer than half the sum of their sizes on both axes.
    // Widths of 100 and 200 give a reach of 150; boxes that merely touch do not count.
    const Vec2 away = middle - panel->Center(), reach = (own + panel->Size()) * 0.5f;
    return std::abs(away.x) < reach.x && std::abs(away.y) < reach.y;
  });
}

bool WorldV3AbstractIndicatorView::FitsItsLand(float scale) const {
  if (land == 0 || highlightScale_ > 1) return true;
  const Camera& eye = *WorldV3CameraController::Instance()->Get<Camera>();
  // Measures on the canvas how long a line of length `land` on the map appears. If it appears 80
  // units long, a mark 100 wide fits at scale 0.7 but not at 0.8.
  const float reach = PointOnCanvas(eye, {place.x + land, place.y, 0}).x - PointOnCanvas(eye, {place.x, place.y, 0}).x;
  return Get<Rect>()->Size().x * scale < reach;
}

}  // namespace game
