/*
 * Moves the map's camera and derives the zoom level and the scales of marks from its distance.
 * Jumps and flights first compute a camera position, either from a point and a distance or by a
 * search for the nearest distance at which a group of points fits. ShowZoom then runs in each
 * frame, and at once after a jump, because touches also move the camera. Flights through FlyTo
 * block touches until they end. Initialize must run before limits are changed, since it saves the
 * original ones for ResetBoundaries.
 */
#include "game/world/map/WorldV3CameraController.h"

#include <numbers>

#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "game/world/map/WorldV3CountryView.h"
#include "game/world/map/WorldV3Outlines.h"

namespace game {

namespace {
constexpr float degree = std::numbers::pi_v<float> / 180;
// Used for the extended touch zoom and as the end of the search in PlaceToSee, so with extended
// zoom a found position lies within the range of touches.
constexpr float farthestZoom = 3000;
}  // namespace

void WorldV3CameraController::OnCreated() { Initialize(); }

void WorldV3CameraController::Initialize() {
  // Callers may come before OnCreated, so public functions that need the touch camera or the
  // limits call this first.
  if (std::exchange(isInitialized_, true)) return;
  touch_ = Get<WorldV3TouchCamera>();
  isMobileTouchEnabled_ = touch_->IsEnabled();
  boundaryMin_ = touch_->boundaryMin;
  boundaryMax_ = touch_->boundaryMax;
  zoomMinMax_ = touch_->zoomMinMax;
  Get<Camera>()->SetFarthest(farClipPlane);
  ShowZoom();
}

// ---- zoom ----

void WorldV3CameraController::OnFrame() { ShowZoom(); }

void WorldV3CameraController::ShowZoom() {
  const float distance = -Place().Position().z;
  WorldV3CameraZoomLevels level = zoomLevels.front().zoomLevel;
  for (const ZoomLevelModel& one : zoomLevels) {
    // The last level that is not beyond the camera wins, which needs the sorted list. With levels
    // at 100, 300 and 800, a distance of 500 gives the second one; below 100 the first one stays.
    if (one.distance <= distance) level = one.zoomLevel;
  }
  if (level != currentZoomLevel_) {
    currentZoomLevel_ = level;
    // Raised before the scales below are updated, so listeners still read those of the previous
    // call. The first call raises it in any case, as no level is set yet.
    ZoomChange.Raise(level);
  }
  const auto part = [distance](float from, float to) {
    // Position within a range, limited to 0 to 1: a distance of 500 between 100 and 900 gives 0.5.
    // An empty range, as with a single zoom level, gives 0 instead of a division by zero.
    return from == to ? 0 : std::clamp((distance - from) / (to - from), 0.0f, 1.0f);
  };
  GenericIndicatorScale = indicatorScaleCurve.At(part(zoomLevels.front().distance, zoomLevels.back().distance));
  const auto [nearest, furthest] = countryIndicatorCameraDistanceMinMax;
  CountryIndicatorScale =
      Mix(countryIndicatorScaleMultiplier.x, countryIndicatorScaleMultiplier.y, part(nearest, furthest));
  IndicatorScaleChange.Raise(GenericIndicatorScale);
}

float WorldV3CameraController::DistanceOf(WorldV3CameraZoomLevels level) const {
  const auto found = std::ranges::find(zoomLevels, level, &ZoomLevelModel::zoomLevel);
  // A level that is not in the list keeps the present distance.
  return found != zoomLevels.end() ? found->distance : -Place().Position().z;
}

// ---- flights ----

float WorldV3CameraController::GetYOffsetForCameraHeight(float height) const {
  // An X angle of 330 means a tilt of 30 degrees; at a height of 100 the offset is then about
  // 57.7.
  const float tilt = std::abs(360 - Place().LocalRotation().ToEuler().x);
  return std::abs(height) * std::tan(tilt * degree);
}
Vec3 WorldV3CameraController::PlaceFor(Vec2 point, float distance) const {
  return {point.x, point.y - GetYOffsetForCameraHeight(distance), -distance};
}

void WorldV3CameraController::SetZoomLevel(WorldV3CameraZoomLevels level) {
  const Vec3 place = Place().Position();
  JumpTo({place.x, place.y, -DistanceOf(level)});
}

void WorldV3CameraController::SetLookAt(Vec2 point, Flight flight) {
  Initialize();
  if (isAnimating_) return;
  const float distance = flight.zoomLevel ? DistanceOf(*flight.zoomLevel) : -Place().Position().z;
  FlyTo(PlaceFor(point, distance), flight.duration, flight.delay);
}

void WorldV3CameraController::SetLookAt(const WorldV3CountryView& country, Flight flight) {
  const Vec3 middle = country.GetCenterPosition();
  SetLookAt(Vec2{middle.x, middle.y}, flight);
}

// Also updates the zoom, since marks are placed in the same frame.
void WorldV3CameraController::JumpTo(Vec3 target) {
  FinishTweens(Place());  // an unfinished tween would move the camera back
  Place().SetPosition(target);
  ShowZoom();
}

void WorldV3CameraController::FlyTo(Vec3 target, float duration, float delay, Ease ease) {
  flying_.Stop();
  // A jump ignores the delay, too.
  if (duration <= 0) return JumpTo(target);
  // Set before the delay starts, so touches and further flights are already blocked while waiting.
  // Only the call at the end of the sequence clears it.
  isAnimating_ = true;
  UpdateTouch();
  Sequence way;
  way.Pause(delay);
  way.Then(TweenTo(Place(), &Transform::Position, &Transform::SetPosition, target, duration).Ease(ease));
  way.Call([this] {
    isAnimating_ = false;
    UpdateTouch();
  });
  flying_ = way.Play(this);
}

namespace {
using Box = WorldV3Outlines::Box;

// The projection of a tilted camera. The picture reaches from -1 to 1.
struct Sight {
  float tilt, width, height;  // half of the visible size at a distance of 1

  Box Of(const Box& land, Vec3 eye) const {
    Box seen;
    for (const float y : {land.from.y, land.to.y}) {
      // `away` is the depth along the tilted view, so points with a higher Y are further away and
      // appear smaller. Without tilt, a point 25 to the side at a distance of 100 and a half width
      // of 0.5 lands at 25 / 100 / 0.5 = 0.5, halfway to the edge.
      const float up = y - eye.y, away = up * std::sin(tilt) - eye.z * std::cos(tilt);
      for (const float x : {land.from.x, land.to.x}) {
        seen.Add(Vec2{(x - eye.x) / away / width, (up * std::cos(tilt) + eye.z * std::sin(tilt)) / away / height});
      }
    }
    return seen;
  }
};
}  // namespace

Box WorldV3CameraController::BoxAround(const std::vector<Vec2>& points) const {
  Box land;
  land.Add(points);
  const Vec2 middle = land.Middle(), padding = boundsPadding * 0.5f;
  // Adding two opposite corners around the old middle enlarges a small box evenly and leaves a
  // large one as it is. A width of 4 with a minimum of 10 and a padding of 2 becomes 12.
  land.Add(middle - boundsMinSize * 0.5f);
  land.Add(middle + boundsMinSize * 0.5f);
  return {land.from - padding, land.to + padding};
}

// Nearest camera position with all points in the free part of the picture.
Vec3 WorldV3CameraController::PlaceToSee(const std::vector<Vec2>& points, Margins margins) const {
  if (points.empty()) return Place().Position();
  const Box land = BoxAround(points);
  const Vec2 middle = land.Middle(), screen = Window::Size();
  // Half the visible height at a distance of 1; the width follows from the shape of the screen.
  const float height = std::tan(Get<Camera>()->FieldOfView() / 2 * degree);
  const Sight sight = {std::abs(360 - Place().LocalRotation().ToEuler().x) * degree, height * screen.x / screen.y,
                       height};
  constexpr float canvasWidth = 1080;
  constexpr float mostCovered = 0.65f;  // on a low screen, panels may cover points
  // Margins of 1300 on a canvas 1920 high would cover 68 percent. The height is then taken as
  // 2000, which limits them to 65 percent and leaves room for the points.
  const float canvasHeight = std::max(canvasWidth * screen.y / screen.x, (margins.top + margins.bottom) / mostCovered);
  // The picture is 2 units wide, so a side margin of 108 of 1080 takes 0.2 and leaves -0.8 to 0.8.
  const Box free = {{-1 + 2 * margins.side / canvasWidth, -1 + 2 * margins.bottom / canvasHeight},
                    {1 - 2 * margins.side / canvasWidth, 1 - 2 * margins.top / canvasHeight}};
  const auto centred = [&](float distance) {
    Vec3 eye = PlaceFor(middle, distance);
    // Moving a tilted camera also changes depths, so one correction is not exact; repeating it
    // brings the box closer to its place.
    for (int i = 0; i < 8; ++i) {
      const Box seen = sight.Of(land, eye);
      const float aside = seen.Middle().x - free.Middle().x;
      // `raised` blends the error at the lower edge with that at the upper edge: 0 aligns the
      // bottoms, 1 the tops.
      const float up = Mix(seen.from.y - free.from.y, seen.to.y - free.to.y, margins.raised);
      eye = eye + Vec3{aside * sight.width, up * sight.height, 0} * distance;
    }
    return eye;
  };
  float near = zoomLevels.front().distance, far = farthestZoom;
  // Halves the range 20 times, which leaves less than 0.003 of at most 3000. `far` is either a
  // distance that fits or the untouched limit, so the result is taken from it. If nothing fits,
  // the camera goes to the limit.
  for (int i = 0; i < 20; ++i) {
    const float distance = (near + far) / 2;
    const Vec2 seen = sight.Of(land, centred(distance)).Size() * cameraMarginPercentage, room = free.Size();
    (seen.x <= room.x && seen.y <= room.y ? far : near) = distance;
  }
  const Vec3 eye = centred(far);
  // Added after the search, so the offset shifts the picture without being counted in the free
  // space.
  return {eye.x + cameraOffset.x, eye.y + cameraOffset.y, eye.z};
}
Box WorldV3CameraController::FocusCameraOnPoints(const std::vector<Vec2>& points, Margins margins) {
  Initialize();
  JumpTo(PlaceToSee(points, margins));
  return BoxAround(points);
}

void WorldV3CameraController::FlyToPoints(const std::vector<Vec2>& points, Margins margins, float seconds, Ease ease) {
  Initialize();
  if (!isAnimating_) FlyTo(PlaceToSee(points, margins), seconds, 0, ease);
}

Wait WorldV3CameraController::ZoomOutToOverview(const std::vector<Vec2>& points, Margins margins) {
  SetIncreasedCameraMaxZoom();
  // Saved before the tween starts, as ZoomBackIn needs the position from before the flight. This
  // tween does not go through FlyTo, so isAnimating_ stays as it is and touches are not blocked
  // here.
  cameraStartPosBeforeZoomOut_ = Place().Position();
  return TweenTo(Place(), &Transform::Position, &Transform::SetPosition, PlaceToSee(points, margins), 2)
      .Ease(Ease::InOutQuad)
      .Play(this)
      .Ended();
}
Wait WorldV3CameraController::ZoomBackIn() {
  // Without an earlier zoom out, the target is the present position. The extended limits stay
  // until ResetBoundaries.
  const Vec3 start = cameraStartPosBeforeZoomOut_.value_or(Place().Position());
  return TweenTo(Place(), &Transform::Position, &Transform::SetPosition, start, 2)
      .Ease(Ease::InOutQuad)
      .Play(this)
      .Ended();
}

void WorldV3CameraController::PlayShakeAnimation() {
  // The shake is based on the current position, so an earlier movement has to reach its end first.
  FinishTweens(Place());
  constexpr float strength = 0.3f;
  const Vec3 swing{strength, strength, strength};
  TweenTo(Place(), &Transform::Position, &Transform::SetPosition, Place().Position() + swing, 0.4f)
      .Shake(10, true, 0.5f)
      .Play(this);
}

// ---- touches ----

void WorldV3CameraController::SetMobileTouchEnabled(bool isEnabled) {
  Initialize();
  isMobileTouchEnabled_ = isEnabled;
  UpdateTouch();
}

void WorldV3CameraController::SetTouchInputEnabled(bool isEnabled) {
  Initialize();
  isTouchInputEnabled_ = isEnabled;
  UpdateTouch();
}
void WorldV3CameraController::UpdateTouch() {
  // Three separate conditions, so the end of a flight does not switch on touches that a caller has
  // switched off.
  touch_->SetEnabled(isMobileTouchEnabled_ && isTouchInputEnabled_ && !isAnimating_);
}
void WorldV3CameraController::SetBoundaries(const WorldV3Outlines::Box& box) {
  Initialize();
  touch_->boundaryMin = box.from;
  touch_->boundaryMax = box.to;
  // New boundaries also extend the zoom and the far plane; ResetBoundaries takes back all of this
  // together.
  SetIncreasedCameraMaxZoom();
}
void WorldV3CameraController::SetIncreasedCameraMaxZoom() {
  Initialize();
  touch_->zoomMinMax.y = farthestZoom;
  Get<Camera>()->SetFarthest(increasedFarClipPlane);
}

void WorldV3CameraController::ResetBoundaries() {
  Initialize();
  touch_->boundaryMin = boundaryMin_;
  touch_->boundaryMax = boundaryMax_;
  touch_->zoomMinMax = zoomMinMax_;
  Get<Camera>()->SetFarthest(farClipPlane);
}

}  // namespace game
