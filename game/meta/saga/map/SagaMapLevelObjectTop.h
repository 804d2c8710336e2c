#pragma once
#include "game/meta/saga/map/BaseSagaMapLevelObjectTopChanger.h"

namespace game {

// Has a separate object for each state.
class SagaMapLevelObjectTop : public BaseSagaMapLevelObjectTopChanger {
 public:
  Ref<GameObject> selected, locked, unlocked;

  void ChangeTop(ESagaMapObjectState state) override;
  void Press() override;
};

}  // namespace game
