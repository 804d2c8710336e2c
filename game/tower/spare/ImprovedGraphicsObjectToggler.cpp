#include "game/tower/spare/ImprovedGraphicsObjectToggler.h"

#include "game/config/LookConfigs.h"
#include "game/kits/collections/Objects.h"

namespace game {

void ImprovedGraphicsObjectToggler::OnEnabled() {
  const bool improved = Config<ImprovedGraphicsConfig>().HasImprovedGameplayGraphics();
  SetActiveAll(baseGraphicObjects, !improved);
  SetActiveAll(improvedGraphicObjects, improved);
}

}  // namespace game
