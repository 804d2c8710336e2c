#include "game/tower/ball/TrailEmitSpaceController.h"

#include <algorithm>

#include "engine/physics/Body.h"
#include "engine/platform/Clock.h"
#include "engine/render/Trail.h"
#include "engine/scene/Transform.h"
#include "game/config/LookConfigs.h"
#include "game/tower/Base.h"
#include "game/tower/ball/BallVisualMotion.h"

namespace game {

void TrailEmitSpaceController::OnCreated() {
  const Ref<Body> ball = FindAbove<Body>();
  legacyParent_ = ball ? ball->Place() : Place();
  motion_ = FindAbove<BallVisualMotion>();
}

void TrailEmitSpaceController::OnLateFrame() {
  if (!trail) return;
  const GraphicSettingsConfig& config = Config<GraphicSettingsConfig>();
  if (customTrailEnabled_ != config.smoothPlayerTrail) {
    customTrailEnabled_ = config.smoothPlayerTrail;
    trail->SetEmitting(!customTrailEnabled_);
    Forget();
  }
  if (customTrailEnabled_) {
    DrawCurve();
  } else if (!config.worldSpacePlayerTrail) {
    StandUpright();
  }
}

void TrailEmitSpaceController::StandUpright() {
  const Vec3 ball = legacyParent_->Position();
  positions_ = trail->Points();
  for (Vec3& point : positions_) point = {ball.x, point.y, ball.z};
  trail->SetPoints(positions_);
}

void TrailEmitSpaceController::Forget() {
  positions_.clear();
  times_.clear();
  trail->Clear();
}

void TrailEmitSpaceController::DrawCurve() {
  const Ref<Base> tower = Base::Instance();
  const Vec3 center = tower ? tower->Place().Position() : Vec3(), ball = trail->Place().Position();
  if (!trail->IsAwake() || (motion_ && motion_->ResetVersion() != resetVersion_)) {  // no streak across a jump
    if (motion_) resetVersion_ = motion_->ResetVersion();
    follow.angle = TrailCurveUtility::AngleAround(center, ball);
    follow.angularVelocity = 0;
    return Forget();
  }

  const double now = Clock::GameTime();
  const auto old = std::find_if(times_.begin(), times_.end(), [&](double at) { return at > now - rememberedTime; });
  positions_.erase(positions_.begin(), positions_.begin() + (old - times_.begin()));
  times_.erase(times_.begin(), old);
  const Vec3 head = TrailCurveUtility::FollowOrbit(follow, ball, center, Clock::FrameTime());
  if (positions_.empty() || (head - positions_.back()).Length() > 0.001f) {
    positions_.push_back(head);
    times_.push_back(now);
  }

  TrailCurveUtility::SmoothPath(positions_, pathSmoothingDistance, smoothedPositions_);
  TrailCurveUtility::RenderCurve(smoothedPositions_, curveSegmentLength, maxTrailLength, curvePositions_);
  for (Vec3& point : curvePositions_) point += ball - head;  // it begins at the ball
  trail->Clear();
  trail->SetPoints(curvePositions_);
}

}  // namespace game
