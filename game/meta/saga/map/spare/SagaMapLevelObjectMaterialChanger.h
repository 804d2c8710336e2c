#pragma once
#include "game/meta/saga/map/BaseSagaMapLevelObjectTopChanger.h"

namespace game {

// Changes the material of the top with the state.
class SagaMapLevelObjectMaterialChanger : public BaseSagaMapLevelObjectTopChanger {
 public:
  Ref<Renderer> meshRenderer;
  Ref<Material> selectedMaterial, lockedMaterial, unlockedMaterial;

  void ChangeTop(ESagaMapObjectState state) override;
  Ref<Material> SelectMaterial(ESagaMapObjectState state) const;
};

}  // namespace game
