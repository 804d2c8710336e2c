#pragma once
#include "game/Game.h"

namespace game {

// Plays the coins of a chest. For animation events.
class SagaMapChestParticle : public Component {
 public:
  Ref<Particles> coinParticle, cointParticleAdditional;

  void Play();
};

}  // namespace game
