#include "game/run/ball/BallVisualMotion.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/Body.h"
#include "engine/platform/Clock.h"
#include "engine/scene/Transform.h"

namespace game {

void BallVisualMotion::OnCreated() {
  body_ = Get<Body>();
  if (visualRoot) restLocalPosition_ = visualRoot->LocalPosition();
}

void BallVisualMotion::ResetMotion() {
  if (!body_ || !visualRoot) return;
  hasPhysicsSample_ = false;
  position_ = Place().Position();
  previousPhysicsY_ = position_.y;
  wasKinematic_ = body_->IsKinematic();
  verticalVelocity_ = 0;
  visualRoot->SetLocalPosition(restLocalPosition_);
  ++resetVersion_;
}

void BallVisualMotion::ResetAfterJump() {
  const float moved = std::abs(Place().Position().y - previousPhysicsY_);
  const float plausible = std::max(5.0f, 2 * std::abs(body_->Velocity().y) * Clock::StepTime + 1);
  if (body_->IsKinematic() != wasKinematic_ || moved > plausible) ResetMotion();
}

void BallVisualMotion::OnPhysicsStep() {
  if (!body_) return;
  ResetAfterJump();
  previousPhysicsY_ = Place().Position().y;
  hasPhysicsSample_ = true;
}

void BallVisualMotion::OnLateFrame() {
  if (!body_) return;
  const float height = Place().Position().y;
  ResetAfterJump();
  position_ = Place().Position();
  verticalVelocity_ = body_->IsKinematic() ? 0 : body_->Velocity().y;
  if (hasPhysicsSample_ && !body_->IsKinematic()) {
    const double share = (Clock::GameTime() - Clock::StepStart()) / Clock::StepTime;
    position_.y = Mix(previousPhysicsY_, height, static_cast<float>(std::clamp(share, 0.0, 1.0)));
    verticalVelocity_ = (height - previousPhysicsY_) / Clock::StepTime;
  }
  wasKinematic_ = body_->IsKinematic();
  if (!visualRoot) return;
  visualRoot->SetLocalPosition(restLocalPosition_);
  visualRoot->SetPosition(visualRoot->Position() + Vec3{0, position_.y - height, 0});
}

void BallVisualMotion::OnDisabled() {
  if (visualRoot) visualRoot->SetLocalPosition(restLocalPosition_);
}

}  // namespace game
