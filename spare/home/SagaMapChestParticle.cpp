/*
 * Starts both coin effects of a chest together and skips a missing one.
 */
#include "spare/home/SagaMapChestParticle.h"

#include "engine/render/Particles.h"

namespace game {

void SagaMapChestParticle::Play() {
  for (const Ref<Particles>& effect : {coinParticle, cointParticleAdditional}) {
    if (effect) effect->Play();
  }
}

}  // namespace game
