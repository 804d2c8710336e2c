#include "game/tower/ball/BallVisualMotion.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/Body.h"
#include "engine/platform/Clock.h"
#include "engine/scene/Transform.h"

namespace game {

void BallVisualMotion::OnCreated() {
  _body = Get<Body>();
  if (visualRoot) _restLocalPosition = visualRoot->LocalPosition();
}

void BallVisualMotion::ResetMotion() {
  if (!_body || !visualRoot) return;
  _hasPhysicsSample = false;
  Position = Place().Position();
  _previousPhysicsY = Position.y;
  _wasKinematic = _body->IsKinematic();
  verticalVelocity = 0;
  visualRoot->SetLocalPosition(_restLocalPosition);
  ++resetVersion;
}

void BallVisualMotion::ResetAfterJump() {
  const float moved = std::abs(Place().Position().y - _previousPhysicsY);
  const float plausible = std::max(5.0f, 2 * std::abs(_body->Velocity().y) * Clock::StepTime + 1);
  if (_body->IsKinematic() != _wasKinematic || moved > plausible) ResetMotion();
}

void BallVisualMotion::OnPhysicsStep() {
  if (!_body) return;
  ResetAfterJump();
  _previousPhysicsY = Place().Position().y;
  _hasPhysicsSample = true;
}

void BallVisualMotion::OnLateFrame() {
  if (!_body || !visualRoot) return;
  const float height = Place().Position().y;
  ResetAfterJump();
  Position = Place().Position();
  verticalVelocity = _body->IsKinematic() ? 0 : _body->Velocity().y;
  if (_hasPhysicsSample && !_body->IsKinematic()) {
    const double share = (Clock::GameTime() - Clock::StepStart()) / Clock::StepTime;
    Position.y = Mix(_previousPhysicsY, height, static_cast<float>(std::clamp(share, 0.0, 1.0)));
    verticalVelocity = (height - _previousPhysicsY) / Clock::StepTime;
  }
  visualRoot->SetLocalPosition(_restLocalPosition);
  visualRoot->SetPosition(visualRoot->Position() + Vec3{0, Position.y - height, 0});
  _wasKinematic = _body->IsKinematic();
}

void BallVisualMotion::OnDisabled() {
  if (visualRoot) visualRoot->SetLocalPosition(_restLocalPosition);
}

}  // namespace game
