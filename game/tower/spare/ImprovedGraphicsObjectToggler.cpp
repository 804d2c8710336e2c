#include "game/tower/spare/ImprovedGraphicsObjectToggler.h"

#include "engine/scene/GameObject.h"
#include "game/config/LookConfigs.h"
#include "game/kits/collections/Objects.h"

namespace game {

void ImprovedGraphicsObjectToggler::OnEnabled() {
  const bool improved = Config<ImprovedGraphicsConfig>().HasImprovedGameplayGraphics();
  const auto show = [](const std::vector<Ref<GameObject>>& objects, bool shown) { SetActiveAll(objects, shown); };
  show(baseGraphicObjects, !improved);
  show(improvedGraphicObjects, improved);
}

}  // namespace game
