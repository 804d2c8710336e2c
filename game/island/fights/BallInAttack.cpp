#include "game/island/fights/BallInAttack.h"

#include <algorithm>

#include "base/Random.h"
#include "engine/platform/Clock.h"
#include "engine/render/Particles.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "game/run/effects/ParticleEffects.h"

namespace game {
static constexpr const char* splashing = "Base Layer.SplashBallAttack";

void BallInAttack::Init() {
  isShake_ = false;
  Object().SetActive(true);
  mesh->SetActive(true);
  mesh->Place().SetLocalRotation({});
  SetActive(launched, false);
  SetActive(speedUp, false);
  Place().SetLocalPosition({0, -18, -2});
  Place().SetScale(6);
  anim->Play("Base Layer.Idle");
}

void BallInAttack::Launched() { SetActive(launched, true); }
void BallInAttack::SpeedUp() { SetActive(speedUp, true); }

void BallInAttack::Splash() {
  psSplash->Play();
  mesh->SetActive(false);
  SetActive(launched, false);
  SetActive(speedUp, false);
}

void BallInAttack::Shake() {
  isShake_ = true;
  Random& random = Random::OfDecoration();
  rotDirection_ = {random.Between(-1.0f, 1.0f), random.Between(-1.0f, 1.0f), random.Between(-1.0f, 1.0f)};
  anim->Play(splashing);
}

void BallInAttack::OnFrame() {
  if (!isShake_) return;
  const float seconds = Clock::SmoothedFrameTime();
  const Vec3 turn = rotDirection_ * (seconds * 1000);
  mesh->Place().SetLocalRotation(mesh->Place().LocalRotation() * Rotation::Euler(turn.x, turn.y, turn.z));
  rotDirection_ = rotDirection_ * (1 - std::min(2 * seconds, 1.0f));
  if (!anim->IsPlaying()) anim->Play(splashing);
}

}  // namespace game
