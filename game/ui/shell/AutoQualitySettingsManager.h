#pragma once
#include "game/Game.h"

namespace game {

// How fine the picture is, as the configuration says. Lies in a scene that comes after it.
class AutoQualitySettingsManager : public Component {
 public:
  static void SetQuality(int qualityLevel);  // 0: no shadows, to 5: shadows as far as one sees

 private:
  void OnStart() override;
};

}  // namespace game
