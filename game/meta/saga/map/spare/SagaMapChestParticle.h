#pragma once
#include "game/Game.h"

namespace game {

// The coins that jump out of a chest, for animations that call out.
class SagaMapChestParticle : public Component {
 public:
  Ref<Particles> coinParticle, cointParticleAdditional;

  void Play();
};

}  // namespace game
