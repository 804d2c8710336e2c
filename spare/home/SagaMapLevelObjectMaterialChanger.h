#pragma once
#include "game/home/sagamap/BaseSagaMapLevelObjectTopChanger.h"

namespace game {

// Gives the top of a level on the map another material for each state: selected, locked or unlocked.
class SagaMapLevelObjectMaterialChanger : public BaseSagaMapLevelObjectTopChanger {
 public:
  Ref<Renderer> meshRenderer;
  Ref<Material> selectedMaterial, lockedMaterial, unlockedMaterial;

  void ChangeTop(ESagaMapObjectState state) override;
  Ref<Material> SelectMaterial(ESagaMapObjectState state) const;
};

}  // namespace game
