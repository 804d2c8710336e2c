#pragma once
#include <vector>

#include "game/common/Game.h"

namespace game {

// Chooses the background of the run and the particles in front of it: snow, or stars in endless mode.
class GameBackgroundABHandler : public Component {
 public:
  std::vector<Ref<GameObject>> backgrounds;  // the configuration contains the index
  Ref<Particles> snowParticles, starsParticles;

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnStart() override { SwapParticles(); }
  void OnDisabled() override;

 private:
  void SwapParticles();
};

}  // namespace game
