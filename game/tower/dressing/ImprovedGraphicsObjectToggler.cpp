#include "game/tower/dressing/ImprovedGraphicsObjectToggler.h"

#include "engine/scene/GameObject.h"
#include "game/config/LookConfigs.h"

namespace game {

void ImprovedGraphicsObjectToggler::OnEnabled() {
  const bool improved = Config<ImprovedGraphicsConfig>().HasImprovedGameplayGraphics();
  const auto show = [](const std::vector<Ref<GameObject>>& objects, bool shown) {
    for (const Ref<GameObject>& object : objects) {
      if (object) object->SetActive(shown);
    }
  };
  show(baseGraphicObjects, !improved);
  show(improvedGraphicObjects, improved);
}

}  // namespace game
