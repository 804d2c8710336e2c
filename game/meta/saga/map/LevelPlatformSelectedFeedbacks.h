#pragma once
#include "engine/render/Particles.h"
#include "game/Game.h"

namespace game {

// Plays the effect of a level that the player chooses.
class LevelPlatformSelectedFeedbacks : public Component {
 public:
  Ref<Particles> levelSelectFX;

  void StartFeedbacks() {
    if (levelSelectFX) levelSelectFX->Play();
  }
};

}  // namespace game
