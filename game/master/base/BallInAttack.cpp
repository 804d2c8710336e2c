#include "game/master/base/BallInAttack.h"

#include <algorithm>

#include "base/Random.h"
#include "engine/platform/Clock.h"
#include "engine/render/Particles.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/presentation/ParticleEffects.h"

namespace game {

void BallInAttack::Init() {
  IsShake = false;
  _mesh->SetActive(true);
  _mesh->Place().SetLocalRotation({});
  _launched->SetActive(false);
  _speedUp->SetActive(false);
  Place().SetLocalPosition({0, -20, -2});
  Place().SetScale(6);
}

void BallInAttack::Launched() { SetActive(_launched, true); }
void BallInAttack::SpeedUp() { SetActive(_speedUp, true); }

void BallInAttack::Splash() {
  _psSplash->Play();
  _mesh->SetActive(false);
  _launched->SetActive(false);
  _speedUp->SetActive(false);
}

void BallInAttack::Shake() {
  IsShake = true;
  Random& random = Random::OfDecoration();
  _rotDirection = {random.Between(-1.0f, 1.0f), random.Between(-1.0f, 1.0f), random.Between(-1.0f, 1.0f)};
}

void BallInAttack::OnFrame() {
  if (!IsShake) return;
  const float seconds = Clock::SmoothedFrameTime();
  const Vec3 turn = _rotDirection * (seconds * 1000);
  _mesh->Place().SetLocalRotation(_mesh->Place().LocalRotation() * Rotation::Euler(turn.x, turn.y, turn.z));
  _rotDirection = _rotDirection * (1 - std::min(2 * seconds, 1.0f));
}

}  // namespace game
