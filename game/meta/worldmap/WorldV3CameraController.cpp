/*
 * Places a tilted camera over a flat map at z 0 and tells others how far away it is. Each frame
 * ShowZoom turns the distance, which is minus the camera's z, into a zoom level and two indicator
 * scales. Flights and overviews find their place through PlaceFor, which makes up for the tilt.
 * The touch camera's limits are read once in Initialize, before anything here widens them, so that
 * ResetBoundaries can bring them back.
 */
#include "game/meta/worldmap/WorldV3CameraController.h"

#include <numbers>

#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"

namespace game {

namespace {
constexpr float degree = std::numbers::pi_v<float> / 180;
constexpr float usuallyFarthest = 1500, farthest = 4000, farthestZoom = 3000;
}  // namespace

void WorldV3CameraController::OnCreated() { Initialize(); }

void WorldV3CameraController::Initialize() {
  // Other methods call this too, as they may run before OnCreated. A second reading would take
  // widened limits for the usual ones.
  if (std::exchange(isInitialized, true)) return;
  touch = Get<WorldV3TouchCamera>();
  boundaryMin = touch->boundaryMin;
  boundaryMax = touch->boundaryMax;
  zoomMinMax = touch->zoomMinMax;
  Get<Camera>()->SetFarthest(usuallyFarthest);
  ShowZoom();
}

// ---- what depends on the distance ----

void WorldV3CameraController::OnFrame() { ShowZoom(); }

void WorldV3CameraController::ShowZoom() {
  const float distance = -Place().Position().z;
  WorldV3CameraZoomLevels level = zoomLevels.front().zoomLevel;
  for (const ZoomLevelModel& one : zoomLevels) {
    // The last match wins, so the list must not be empty and must rise in distance: with 100, 300
    // and 800, a distance of 500 gives the second level and 50 keeps the first.
    if (one.distance <= distance) level = one.zoomLevel;
  }
  if (level != currentZoomLevel) {
    currentZoomLevel = level;
    // Listeners are called before the scales below are renewed.
    ZoomChange.Raise(level);
  }
  const auto part = [distance](float from, float to) {
    return from == to ? 0 : std::clamp((distance - from) / (to - from), 0.0f, 1.0f);
  };
  GenericIndicatorScale = indicatorScaleCurve.At(part(zoomLevels.front().distance, zoomLevels.back().distance));
  const auto [nearest, furthest] = countryIndicatorCameraDistanceMinMax;
  CountryIndicatorScale =
      Mix(countryIndicatorScaleMultiplier.x, countryIndicatorScaleMultiplier.y, part(nearest, furthest));
}

float WorldV3CameraController::DistanceOf(WorldV3CameraZoomLevels level) const {
  const auto found = std::ranges::find(zoomLevels, level, &ZoomLevelModel::zoomLevel);
  // A level that is not in the list leaves the distance as it is.
  return found != zoomLevels.end() ? found->distance : -Place().Position().z;
}

// ---- flights ----

Vec3 WorldV3CameraController::PlaceFor(Vec2 point, float distance) const {
  // A rotation of 340 is a tilt of 20 degrees; at distance 100 the camera then stands about 36
  // below the point to have it in the middle.
  const float tilt = std::abs(360 - Place().LocalRotation().ToEuler().x);
  return {point.x, point.y - distance * std::tan(tilt * degree), -distance};
}

void WorldV3CameraController::SetLookAt(Vec2 point, Flight flight) {
  Initialize();
  // A flight under way is not replaced: the new wish is dropped, even one without duration.
  if (isAnimating) return;
  const float distance = flight.zoomLevel ? DistanceOf(*flight.zoomLevel) : -Place().Position().z;
  const Vec3 target = PlaceFor(point, distance);
  flying.Stop();
  if (flight.duration <= 0) return Place().SetPosition(target);
  isAnimating = true;
  touch->SetEnabled(false);
  Sequence way;
  way.Pause(flight.delay);
  way.Then(TweenTo(Place(), &Transform::Position, &Transform::SetPosition, target, flight.duration));
  way.Call([this] {
    isAnimating = false;
    touch->SetEnabled(isMobileTouchEnabled);
  });
  flying = way.Play(this);
}

Vec3 WorldV3CameraController::PlaceToSee(const std::vector<Vec2>& points) const {
  if (points.empty()) return Place().Position();
  Vec2 from = points.front(), to = from;
  const auto include = [&](Vec2 point) {
    from = {std::min(from.x, point.x), std::min(from.y, point.y)};
    to = {std::max(to.x, point.x), std::max(to.y, point.y)};
  };
  for (const Vec2 point : points) include(point);
  const Vec2 middle = (from + to) * 0.5f;
  // Two more corners around the middle make the box at least boundsMinSize, even for a single
  // point.
  include(middle - boundsMinSize * 0.5f);
  include(middle + boundsMinSize * 0.5f);
  const Vec2 half = (to - from + boundsPadding) * 0.5f;
  // On a narrow screen the sides decide.
  const Vec2 screen = Window::Size();
  const float opening = Get<Camera>()->FieldOfView() / 2 * degree;
  // With a field of view of 60, a margin of 1 and half = (30, 40), this gives 50 / sin 30 = 100.
  // On a screen twice as tall as wide, fitsWidth gives 30 / tan 30 * 2, about 104, and wins.
  const float fitsHeight = half.Length() * cameraMarginPercentage / std::sin(opening);
  const float fitsWidth = half.x * cameraMarginPercentage / std::tan(opening) * screen.y / screen.x;
  const float distance = std::max({fitsHeight, fitsWidth, zoomLevels.front().distance});
  return PlaceFor((from + to) * 0.5f + cameraOffset * distance, distance);
}
void WorldV3CameraController::FocusCameraOnPoints(const std::vector<Vec2>& points) {
  Initialize();
  Place().SetPosition(PlaceToSee(points));
}

Wait WorldV3CameraController::ZoomOutToOverview(const std::vector<Vec2>& points) {
  SetIncreasedCameraMaxZoom();
  // ZoomBackIn returns to this place, so it needs this call before it.
  cameraStartPosBeforeZoomOut = Place().Position();
  return TweenTo(Place(), &Transform::Position, &Transform::SetPosition, PlaceToSee(points), 2)
      .Ease(Ease::InOutQuad)
      .Play(this)
      .Ended();
}
Wait WorldV3CameraController::ZoomBackIn() {
  return TweenTo(Place(), &Transform::Position, &Transform::SetPosition, cameraStartPosBeforeZoomOut, 2)
      .Ease(Ease::InOutQuad)
      .Play(this)
      .Ended();
}

void WorldV3CameraController::PlayShakeAnimation() {
  FinishTweens(Place());
  constexpr float strength = 0.3f;
  const Vec3 swing{strength, strength, strength};
  TweenTo(Place(), &Transform::Position, &Transform::SetPosition, Place().Position() + swing, 0.4f)
      .Shake(10, true, 0.5f)
      .Play(this);
}

// ---- fingers ----

void WorldV3CameraController::SetMobileTouchEnabled(bool isEnabled) {
  Initialize();
  isMobileTouchEnabled = isEnabled;
  // During a flight the wish is only kept; the end of the flight applies it.
  if (!isAnimating) touch->SetEnabled(isEnabled);
}

void WorldV3CameraController::SetIncreasedCameraMaxZoom() {
  Initialize();
  touch->zoomMinMax.y = farthestZoom;
  Get<Camera>()->SetFarthest(farthest);
}

void WorldV3CameraController::ResetBoundaries() {
  Initialize();
  touch->boundaryMin = boundaryMin;
  touch->boundaryMax = boundaryMax;
  touch->zoomMinMax = zoomMinMax;
  Get<Camera>()->SetFarthest(usuallyFarthest);
}

}  // namespace game
