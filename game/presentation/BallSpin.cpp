#include "game/presentation/BallSpin.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/Random.h"
#include "engine/physics/Body.h"
#include "engine/platform/Clock.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "game/config/BallConfigs.h"
#include "game/presentation/PlayerPresentation.h"

namespace game {

// Rather near one of the two ends than in the middle.
static float EdgeBiased(float low, float high) {
  const auto random = static_cast<float>(Random::OfDecoration().Real());
  return Mix(low, high, 0.5f - 0.5f * std::cos(std::numbers::pi_v<float> * random));
}

void BallSpin::Turn() {
  const Ref<Animator> anim = player.anim();
  if (!anim) return;
  if (player.disableBounceRotation()) {  // it stays upright
    player.rotDirection() = {};
    return;
  }
  Transform& visual = anim->Place();
  const float seconds = Clock::SmoothedFrameTime();
  if (Config<VTL_BallRotationRotation>().rotateBallOnFalling) TurnByFall(visual, seconds);

  Vec3& bounceSpin = player.rotDirection();
  const Vec3 degrees = bounceSpin * (seconds * 1000);
  visual.SetLocalRotation(visual.LocalRotation() * Rotation::Euler(degrees.x, degrees.y, degrees.z));
  bounceSpin = Mix(bounceSpin, {}, seconds * 2);
}

void BallSpin::TurnByFall(Transform& visual, float seconds) {
  constexpr float lerpRate = 4;
  const VTL_BallRotationRotation& config = Config<VTL_BallRotationRotation>();
  const Ref<Body> body = player.m_rigidbody();
  const float velocity = body ? body->Velocity().y : 0;
  if (velocity < 0 && !wasFalling) {
    fallSpinEuler.x = EdgeBiased(config.spinEulerXMin, config.spinEulerXMax);
    fallSpinEuler.y = EdgeBiased(config.spinEulerYMin, config.spinEulerYMax);
    fallSpinEuler.z = EdgeBiased(config.spinEulerZMin, config.spinEulerZMax);
  }
  wasFalling = velocity < 0;
  const bool feverBegins = player.m_OnFever() && Clock::GameTime() < player.feverSpinEndTime();
  const float speed = std::max(-velocity, 0.0f) * (feverBegins ? config.feverSpinMultiplier : 1);
  fallSpin = Mix(fallSpin, fallSpinEuler * speed, seconds * lerpRate);
  const Vec3 degrees = fallSpin * seconds;
  visual.SetRotation(Rotation::Euler(degrees.x, degrees.y, degrees.z) * visual.Rotation());
}

void BallSpin::ChooseBounceSpin() {
  player.rotDirection() = {};
  if (player.disableBounceRotation()) return;
  const auto any = [] { return Random::OfDecoration().Between(-1.0f, 1.0f); };
  player.rotDirection().x = any();
  player.rotDirection().y = any();
  player.rotDirection().z = any();
}

void BallSpin::Reset() {
  fallSpin = fallSpinEuler = {};
  wasFalling = false;
}

}  // namespace game
