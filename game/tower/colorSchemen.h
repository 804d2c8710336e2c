#pragma once
#include "game/Game.h"
#include "game/kits/BaseSceneManager.h"
#include "game/tower/FeverTypes.h"

namespace game {

// The colours of a level.
class colorSchemen : public BaseSceneManager<colorSchemen> {
 public:
  Ref<Material> mcRef;  // the ball

  void SwitchSpotColor() {}
  void ResetForNewLevel() {}
  void GlowOn(FeverTypes) {}
  void GlowOff() {}
  Color GetSplashColor() const;
};

}  // namespace game
