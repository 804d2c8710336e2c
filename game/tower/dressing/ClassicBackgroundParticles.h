#pragma once
#include "game/Game.h"

namespace game {

// Sets the density of its object's particles from the configuration.
class ClassicBackgroundParticles : public Component {
 protected:
  void OnStart() override;
};

}  // namespace game
