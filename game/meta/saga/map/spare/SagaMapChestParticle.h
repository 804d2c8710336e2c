#pragma once
#include "game/Game.h"

namespace game {

// Plays the coin particles of a chest. An animation can call Play.
class SagaMapChestParticle : public Component {
 public:
  Ref<Particles> coinParticle, cointParticleAdditional;

  void Play();
};

}  // namespace game
