#pragma once
#include "game/common/Game.h"

namespace game {

// Plays the coin particles of a chest.
class SagaMapChestParticle : public Component {
 public:
  Ref<Particles> coinParticle, cointParticleAdditional;

  void Play();
};

}  // namespace game
