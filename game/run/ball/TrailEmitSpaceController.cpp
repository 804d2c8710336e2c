#include "game/run/ball/TrailEmitSpaceController.h"

#include <algorithm>
#include <utility>

#include "engine/physics/Body.h"
#include "engine/platform/Clock.h"
#include "engine/render/Trail.h"
#include "engine/scene/Transform.h"
#include "game/common/config/LookConfigs.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/run/ball/BallVisualMotion.h"
#include "game/run/ball/TrailCurveUtility.h"
#include "game/run/tower/Base.h"

namespace game {

void TrailEmitSpaceController::OnCreated() {
  const Ref<Body> ball = FindAbove<Body>();
  legacyParent_ = ball ? ball->Place() : Place();
  motion_ = FindAbove<BallVisualMotion>();
}

void TrailEmitSpaceController::OnEnabled() {
  RemoteConfigsLoader::OnInitialized.Add(this, &TrailEmitSpaceController::RequestConfigRefresh);
  RequestConfigRefresh();
}
void TrailEmitSpaceController::OnDisabled() {
  RemoteConfigsLoader::OnInitialized.Remove(this, &TrailEmitSpaceController::RequestConfigRefresh);
  if (customTrailEnabled_) StopCustomTrail();
}

void TrailEmitSpaceController::OnLateFrame() {
  if (configDirty_) ApplyRemoteConfig();
  const int version = motion_ ? motion_->ResetVersion() : 0;
  // If the ball has jumped, draws no line between the two places.
  if (std::exchange(resetVersion_, version) != version) return Forget();
  if (customTrailEnabled_) {
    if (trail && curve) DrawCurve();
  } else if (trail && trail->IsAwake() && !legacyWorldSpace_) {
    StandUpright();
  }
}

void TrailEmitSpaceController::ApplyRemoteConfig() {
  configDirty_ = false;
  const GraphicSettingsConfig& config = Config<GraphicSettingsConfig>();
  legacyWorldSpace_ = config.worldSpacePlayerTrail;
  const bool isCustom = config.smoothPlayerTrail && trail && curve;
  if (isCustom != customTrailEnabled_) isCustom ? StartCustomTrail() : StopCustomTrail();
  if (trail) trail->SetShaped(isCustom);
  if (!curve || curve == trail) return;
  curve->SetShaped(true);  // shows only the curve that this component sets
  curve->SetEnabled(isCustom);
}

void TrailEmitSpaceController::StartCustomTrail() {
  customTrailEnabled_ = true;
  Forget();
}

void TrailEmitSpaceController::StopCustomTrail() {
  customTrailEnabled_ = false;
  Forget();
  if (curve) curve->SetDepthOffset(0);
}

void TrailEmitSpaceController::StandUpright() {
  const Vec3 ball = legacyParent_->Position();
  positions_ = trail->Points();
  for (Vec3& point : positions_) point = {ball.x, point.y, ball.z};
  trail->SetPoints(positions_);
}

void TrailEmitSpaceController::Forget() {
  isFollowing_ = false;
  positions_.clear();
  times_.clear();
  if (trail) trail->Clear();
  if (curve) curve->Clear();
}

void TrailEmitSpaceController::DrawCurve() {
  if (!trail->IsAwake()) return Forget();
  const Ref<Base> tower = Base::Instance();
  const Vec3 center = tower ? tower->Place().Position() : Vec3(), ball = trail->Place().Position();
  if (!std::exchange(isFollowing_, true)) {
    followAngle_ = TrailCurveUtility::AngleAround(center, ball);
    followAngularVelocity_ = 0;
  }

  const double now = Clock::GameTime();
  const auto old = std::find_if(times_.begin(), times_.end(), [&](double at) { return at > now - trail->Seconds(); });
  positions_.erase(positions_.begin(), positions_.begin() + (old - times_.begin()));
  times_.erase(times_.begin(), old);
  const Vec3 head =
      TrailCurveUtility::FollowOrbit(followAngle_, followAngularVelocity_, ball, center, horizontalDeadZone,
                                     horizontalFollowSmoothTime, maxHorizontalOffset, Clock::FrameTime());
  const bool emits = trail->IsEmitting();
  if (emits && (positions_.empty() || (head - positions_.back()).Length() > 0.001f)) {
    positions_.push_back(head);
    times_.push_back(now);
  } else if (!positions_.empty()) {
    positions_.back() = head;
  }

  TrailCurveUtility::SmoothPath(positions_, pathSmoothingDistance, smoothedPositions_);
  TrailCurveUtility::RenderCurve(smoothedPositions_, curveSegmentLength, maxTrailLength, curvePositions_);
  if (emits) TrailCurveUtility::AnchorHead(curvePositions_, ball);
  std::reverse(curvePositions_.begin(), curvePositions_.end());  // trails begin with their oldest point
  curve->Clear();
  curve->SetDepthOffset(renderDepthOffset);
  curve->SetPoints(curvePositions_);
}

}  // namespace game
