/*
 * Turns its object each frame by a spin that fades out, until ChangeRandomRot sets a new one.
 */
#include "spare/home/SagaMapAvatarRandomRotate.h"

#include "base/Random.h"
#include "engine/platform/Clock.h"
#include "engine/scene/Transform.h"

namespace game {

void SagaMapAvatarRandomRotate::OnFrame() {
  const float seconds = Clock::SmoothedFrameTime();
  const Vec3 turn = rotDirection * (seconds * 1000);
  Place().SetLocalRotation(Place().LocalRotation() * Rotation::Euler(turn.x, turn.y, turn.z));
  // Takes off a share of the spin: 4 percent in a frame of 0.02 seconds.
  rotDirection = Mix(rotDirection, Vec3(), 2 * seconds);
}

void SagaMapAvatarRandomRotate::ChangeRandomRot() {
  const auto push = [] { return Random::OfDecoration().Between(-1.0f, 1.0f); };
  rotDirection = {push(), push(), push()};
}

}  // namespace game
