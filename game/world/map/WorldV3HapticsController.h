#pragma once
#include "game/common/Game.h"

namespace game {

// Haptic feedback of the world map.
class WorldV3HapticsController {
 public:
  static void PlayFillHaptics(Ref<Component> owner, float seconds, float delay = 0);  // ticks while a country fills
  static void PlayHighlight();  // one pulse, such as when a country is full
};

}  // namespace game
