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
  _legacyParent = ball ? ball->Place() : Place();
  _motion = FindAbove<BallVisualMotion>();
}

void TrailEmitSpaceController::OnLateFrame() {
  if (!trail) return;
  const GraphicSettingsConfig& config = Config<GraphicSettingsConfig>();
  if (_customTrailEnabled != config.smoothPlayerTrail) {
    _customTrailEnabled = config.smoothPlayerTrail;
    trail->SetEmitting(!_customTrailEnabled);
    Forget();
  }
  if (_customTrailEnabled) {
    DrawCurve();
  } else if (!config.worldSpacePlayerTrail) {
    StandUpright();
  }
}

void TrailEmitSpaceController::StandUpright() {
  const Vec3 ball = _legacyParent->Position();
  _positions = trail->Points();
  for (Vec3& point : _positions) point = {ball.x, point.y, ball.z};
  trail->SetPoints(_positions);
}

void TrailEmitSpaceController::Forget() {
  _positions.clear();
  _times.clear();
  trail->Clear();
}

void TrailEmitSpaceController::DrawCurve() {
  const Ref<Base> tower = Base::Instance();
  const Vec3 center = tower ? tower->Place().Position() : Vec3(), ball = trail->Place().Position();
  if (!trail->IsAwake() || (_motion && _motion->ResetVersion() != _resetVersion)) {  // no streak across a jump
    if (_motion) _resetVersion = _motion->ResetVersion();
    follow.angle = TrailCurveUtility::AngleAround(center, ball);
    follow.angularVelocity = 0;
    return Forget();
  }

  const double now = Clock::GameTime();
  const auto old = std::find_if(_times.begin(), _times.end(), [&](double at) { return at > now - rememberedTime; });
  _positions.erase(_positions.begin(), _positions.begin() + (old - _times.begin()));
  _times.erase(_times.begin(), old);
  const Vec3 head = TrailCurveUtility::FollowOrbit(follow, ball, center, Clock::FrameTime());
  if (_positions.empty() || (head - _positions.back()).Length() > 0.001f) {
    _positions.push_back(head);
    _times.push_back(now);
  }

  TrailCurveUtility::SmoothPath(_positions, pathSmoothingDistance, _smoothedPositions);
  TrailCurveUtility::RenderCurve(_smoothedPositions, curveSegmentLength, maxTrailLength, _curvePositions);
  for (Vec3& point : _curvePositions) point += ball - head;  // it begins at the ball
  trail->Clear();
  trail->SetPoints(_curvePositions);
}

}  // namespace game
