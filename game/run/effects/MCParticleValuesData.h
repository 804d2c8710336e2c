#pragma once
#include "game/common/Game.h"

namespace game {

// Calculates the colours of `mc::feverCharging`, the particles that appear shortly before the fever, from those of the
// ball.
struct MCParticleValuesData {
  int chargingStartColorLighten = 50;                 // in steps of 1/255
  int psFeverChargingStartColorDarkenEndValue = 0;    // in steps of 1/255
  int psFeverChargingStartColorSaturateEndValue = 0;  // in percent

  Color GetChargingStartColor(Color specular) const;
  Color GetChargingEndColor(Color mid) const;
};

}  // namespace game
