#include "game/run/ball/BallMotor.h"

#include <algorithm>

#include "engine/physics/Body.h"
#include "engine/physics/Casts.h"
#include "engine/scene/Transform.h"
#include "game/common/config/BallConfigs.h"
#include "game/run/effects/BallSquashStretch.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/EndlessGenerator.h"

namespace game {

void BallMotor::PhysicsStep() {
  Body& body = player_.m_rigidbody();
  if (!body.IsKinematic()) ServeBounceRequest(body);
  player_.BallSquashStretchSystem().TrackFallSpeed();

  const Transform& ball = player_.transform();
  if (isInMagnetBehavior && !CastRay(ball.Position(), -ball.Up(), 2)) isInMagnetBehavior = false;
  player_.ignoreObstaclesThisFrame() = false;
}

void BallMotor::ServeBounceRequest(Body& body) {
  struct Bounce {
    bool& requested;
    float speed;
    bool squash;
  };
  const Bounce bounces[] = {
      {player_.setUpvelocity(), Config<KWGameplayTweaksConfig>().mcUpVelocity, true},
      {player_.setSmallBounceVelocity(), 25, true},
      {player_.setBigBounceVelocity(), 120, true},
      {player_.setMegaBounceVelocity(), 210, true},
      {player_.setUpvelocityDown(), -60, false},
  };
  for (const Bounce& bounce : bounces) {
    if (!bounce.requested) continue;
    body.SetVelocity({0, bounce.speed, 0});
    bounce.requested = false;
    if (bounce.squash) player_.BallSquashStretchSystem().PlayBounceSquash();
    return;
  }
}

void BallMotor::RefreshDamping() {
  const DampingInputs now{player_.currentPlatformId(), Base::PlatformCount(), player_.startDrag(), player_.finalDrag(),
                          EndlessGenerator::IsActive()};
  if (now == damping_) return;
  damping_ = now;
  player_.m_rigidbody().SetDamping(GetDrag());
}

float BallMotor::GetDrag() const {
  if (EndlessGenerator::IsActive()) return player_.startDrag();
  const auto last = static_cast<float>(std::max(Base::PlatformCount() - 1, 1));
  return Mix(player_.startDrag(), player_.finalDrag(), static_cast<float>(player_.currentPlatformId()) / last);
}

void BallMotor::StopBall() {
  player_.isActive() = false;
  player_.m_rigidbody().SetKinematic(true);
}

void BallMotor::ResetForNewLevel() {
  isInMagnetBehavior = false;
  damping_ = {};
}

}  // namespace game
