#include "game/run/effects/BallSpin.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/Random.h"
#include "engine/physics/Body.h"
#include "engine/platform/Clock.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "game/common/config/BallConfigs.h"
#include "game/run/effects/PlayerPresentation.h"

namespace game {

// Returns a random number that is more often near one of the two ends than in the middle.
static float RandomEdgeBiased(float low, float high) {
  const auto random = static_cast<float>(Random::OfDecoration().Real());
  return Mix(low, high, 0.5f - 0.5f * std::cos(std::numbers::pi_v<float> * random));
}

void BallSpin::Turn() {
  Vec3& bounceSpin = player_.rotDirection();
  if (player_.disableBounceRotation()) bounceSpin = {};
  const Ref<Animator> anim = player_.anim();
  if (!anim) return;
  Transform& visual = anim->Place();
  const float seconds = Clock::SmoothedFrameTime();
  if (Config<VTL_BallRotationRotation>().rotateBallOnFalling) TurnByFall(visual, seconds);

  const Vec3 degrees = bounceSpin * (seconds * 1000);
  visual.SetLocalRotation(visual.LocalRotation() * Rotation::Euler(degrees.x, degrees.y, degrees.z));
  bounceSpin = Mix(bounceSpin, {}, seconds * 2);
}

void BallSpin::TurnByFall(Transform& visual, float seconds) {
  constexpr float fallSpinLerpRate = 4;
  const VTL_BallRotationRotation& config = Config<VTL_BallRotationRotation>();
  const Ref<Body> body = player_.m_rigidbody();
  const float velocity = body ? body->Velocity().y : 0;
  if (velocity < 0 && !wasFalling_) {
    fallSpinEuler_.x = RandomEdgeBiased(config.spinEulerXMin, config.spinEulerXMax);
    fallSpinEuler_.y = RandomEdgeBiased(config.spinEulerYMin, config.spinEulerYMax);
    fallSpinEuler_.z = RandomEdgeBiased(config.spinEulerZMin, config.spinEulerZMax);
  }
  wasFalling_ = velocity < 0;
  const bool feverBegins = player_.onFever() && Clock::GameTime() < player_.feverSpinEndTime();
  const float speed = std::max(-velocity, 0.0f) * (feverBegins ? config.feverSpinMultiplier : 1);
  fallSpin_ = Mix(fallSpin_, fallSpinEuler_ * speed, seconds * fallSpinLerpRate);
  const Vec3 degrees = fallSpin_ * seconds;
  visual.SetRotation(Rotation::Euler(degrees.x, degrees.y, degrees.z) * visual.Rotation());
}

void BallSpin::ChooseBounceSpin() {
  player_.rotDirection() = {};
  if (player_.disableBounceRotation()) return;
  const auto any = [] { return Random::OfDecoration().Between(-1.0f, 1.0f); };
  player_.rotDirection().x = any();
  player_.rotDirection().y = any();
  player_.rotDirection().z = any();
}

void BallSpin::Reset() {
  fallSpin_ = fallSpinEuler_ = {};
  wasFalling_ = false;
}

}  // namespace game
