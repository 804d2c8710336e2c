#pragma once
#include "game/common/Game.h"

namespace game {

// Applies the configured quality of shadows. If `AutoQualitySettings` is off, does so only if this quality is 0. Place
// it in a scene that starts after the configuration is loaded.
class AutoQualitySettingsManager : public Component {
 public:
  static void SetQuality(int qualityLevel);  // 0: no shadows; 5: the farthest shadows

 private:
  void OnStart() override;
};

}  // namespace game
