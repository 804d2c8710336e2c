#pragma once
#include "engine/render/Particles.h"
#include "game/common/Game.h"

namespace game {

// Particles of a level on the map. They play when the level is selected, and when the ball arrives there.
class LevelPlatformSelectedFeedbacks : public Component {
 public:
  Ref<Particles> levelSelectFX;

  void StartFeedbacks() {
    if (levelSelectFX) levelSelectFX->Play();
  }
};

}  // namespace game
