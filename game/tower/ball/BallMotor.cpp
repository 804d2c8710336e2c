#include "game/tower/ball/BallMotor.h"

#include <algorithm>

#include "engine/physics/Body.h"
#include "engine/physics/Casts.h"
#include "engine/scene/Transform.h"
#include "game/config/BallConfigs.h"
#include "game/presentation/BallSquashStretch.h"
#include "game/tower/Base.h"
#include "game/tower/EndlessGenerator.h"

namespace game {

void BallMotor::PhysicsStep() {
  Body& body = player.m_rigidbody();
  if (!body.IsKinematic()) ServeBounceRequest(body);
  player.BallSquashStretchSystem().TrackFallSpeed();

  const Transform& ball = player.transform();
  if (isInMagnetBehavior && !CastRay(ball.Position(), -ball.Up(), 2)) isInMagnetBehavior = false;
  player.ignoreObstaclesThisFrame() = false;
}

void BallMotor::ServeBounceRequest(Body& body) {
  struct Bounce {
    bool& requested;
    float speed;
    bool squash;
  };
  const Bounce bounces[] = {
      {player.setUpvelocity(), Config<KWGameplayTweaksConfig>().mcUpVelocity, true},
      {player.setSmallBounceVelocity(), 25, true},
      {player.setBigBounceVelocity(), 120, true},
      {player.setMegaBounceVelocity(), 210, true},
      {player.setUpvelocityDown(), -60, false},
  };
  for (const Bounce& bounce : bounces) {
    if (!bounce.requested) continue;
    body.SetVelocity({0, bounce.speed, 0});
    bounce.requested = false;
    if (bounce.squash) player.BallSquashStretchSystem().PlayBounceSquash();
    return;
  }
}

void BallMotor::RefreshDamping() {
  const DampingInputs now{player.currentPlatformId(), Base::PlatformCount(), player.startDrag(), player.finalDrag(),
                          EndlessGenerator::IsActive()};
  if (now == damping) return;
  damping = now;
  player.m_rigidbody().SetDamping(GetDrag());
}

float BallMotor::GetDrag() const {
  if (EndlessGenerator::IsActive()) return player.startDrag();
  const auto last = static_cast<float>(std::max(Base::PlatformCount() - 1, 1));
  return Mix(player.startDrag(), player.finalDrag(), static_cast<float>(player.currentPlatformId()) / last);
}

void BallMotor::StopBall() {
  player.isActive() = false;
  player.m_rigidbody().SetKinematic(true);
}

void BallMotor::ResetForNewLevel() {
  isInMagnetBehavior = false;
  damping = {};
}

}  // namespace game
