/*
 * Reads the configuration each time it is enabled and gives the two lists opposite states,
 * whatever was active before.
 */
#include "spare/run/ImprovedGraphicsObjectToggler.h"

#include "game/common/config/LookConfigs.h"
#include "game/common/helpers/Objects.h"

namespace game {

void ImprovedGraphicsObjectToggler::OnEnabled() {
  const bool improved = Config<ImprovedGraphicsConfig>().HasImprovedGameplayGraphics();
  SetActiveAll(baseGraphicObjects, !improved);
  SetActiveAll(improvedGraphicObjects, improved);
}

}  // namespace game
