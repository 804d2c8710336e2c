#include "game/common/helpers/Constants.h"

#include "game/common/config/BallConfigs.h"

namespace game {

// Decides only once, since the scenes create the pool with this name.
const char* Constants::ABTests::Splash::c_SPLASH_ID() {
  const NewSplatterVisualsConfig& config = Config<NewSplatterVisualsConfig>();
  static const bool isNew = config.IsEnabled || config.UnifiedProjectorSplash;
  return isNew ? "NewSplash" : "Splash";
}

}  // namespace game
