#pragma once
#include "game/Game.h"

namespace game {

// Gives the particles of its object the density that the configuration wants.
class ClassicBackgroundParticles : public Component {
 protected:
  void OnStart() override;
};

}  // namespace game
