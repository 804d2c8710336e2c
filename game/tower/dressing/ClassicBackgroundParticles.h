#pragma once
#include "game/Game.h"

namespace game {

// Sets the density of the particles on the same object from the configuration.
class ClassicBackgroundParticles : public Component {
 protected:
  void OnStart() override;
};

}  // namespace game
