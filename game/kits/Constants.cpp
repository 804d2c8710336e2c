#include "game/kits/Constants.h"

#include "game/config/BallConfigs.h"

namespace game {

// The same for the whole run of the game, since scenes make the pool of that name.
const char* Constants::ABTests::Splash::c_SPLASH_ID() {
  const NewSplatterVisualsConfig& config = Config<NewSplatterVisualsConfig>();
  static const bool isNew = config.IsEnabled || config.UnifiedProjectorSplash;
  return isNew ? "NewSplash" : "Splash";
}

}  // namespace game
