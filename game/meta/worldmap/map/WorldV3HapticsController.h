#pragma once
#include "game/Game.h"

namespace game {

// How the world map feels in the hand.
class WorldV3HapticsController {
 public:
  static void PlayFillHaptics(Ref<Component> owner, float seconds, float delay = 0);  // ticks while a country fills
  static void PlayHighlight();                                                        // it is taken
};

}  // namespace game
