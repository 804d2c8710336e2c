#pragma once
#include "engine/render/Particles.h"
#include "game/Game.h"

namespace game {

// What a level does when the player chooses it.
class LevelPlatformSelectedFeedbacks : public Component {
 public:
  Ref<Particles> levelSelectFX;

  void StartFeedbacks() {
    if (levelSelectFX) levelSelectFX->Play();
  }
};

}  // namespace game
