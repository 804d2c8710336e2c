#pragma once
#include "game/Game.h"
#include "game/kits/BaseSceneManager.h"

namespace game {

// The colours of a level.
class colorSchemen : public BaseSceneManager<colorSchemen> {
 public:
  void SwitchSpotColor() {}
  void ResetForNewLevel() {}
};

}  // namespace game
