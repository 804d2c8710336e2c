/*
 * Puts the material that belongs to a level's state on its renderer; without a renderer nothing
 * happens.
 */
#include "spare/home/SagaMapLevelObjectMaterialChanger.h"

#include "engine/render/Material.h"
#include "engine/render/Renderer.h"

namespace game {

void SagaMapLevelObjectMaterialChanger::ChangeTop(ESagaMapObjectState state) {
  if (meshRenderer) meshRenderer->SetMaterial(SelectMaterial(state));
}

Ref<Material> SagaMapLevelObjectMaterialChanger::SelectMaterial(ESagaMapObjectState state) const {
  switch (state) {
    case ESagaMapObjectState::Selected:
      return selectedMaterial;
    case ESagaMapObjectState::Locked:
      return lockedMaterial;
    case ESagaMapObjectState::Unlocked:
      return unlockedMaterial;
  }
  // Reached only by a value outside the three named states.
  return nullptr;
}

}  // namespace game
