#pragma once
#include "game/meta/saga/map/BaseSagaMapLevelObjectTopChanger.h"

namespace game {

// With the same top in other materials.
class SagaMapLevelObjectMaterialChanger : public BaseSagaMapLevelObjectTopChanger {
 public:
  Ref<Renderer> meshRenderer;
  Ref<Material> selectedMaterial, lockedMaterial, unlockedMaterial;

  void ChangeTop(ESagaMapObjectState state) override;
  Ref<Material> SelectMaterial(ESagaMapObjectState state) const;
};

}  // namespace game
