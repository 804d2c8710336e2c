#pragma once
#include "game/home/sagamap/BaseSagaMapLevelObjectTopChanger.h"

namespace game {

// The top of a level on the map. Has an object for each state, and shows the one of the current state.
class SagaMapLevelObjectTop : public BaseSagaMapLevelObjectTopChanger {
 public:
  Ref<GameObject> selected, locked, unlocked;

  void ChangeTop(ESagaMapObjectState state) override;
  void Press() override;
};

}  // namespace game
