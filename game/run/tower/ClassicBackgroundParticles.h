#pragma once
#include "game/common/Game.h"

namespace game {

// Sets the opacity and the rate of the particles on the same object, if ImprovedGraphicsConfig switches this on.
class ClassicBackgroundParticles : public Component {
 protected:
  void OnStart() override;
};

}  // namespace game
