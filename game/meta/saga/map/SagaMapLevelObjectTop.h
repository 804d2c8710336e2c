#pragma once
#include "game/meta/saga/map/BaseSagaMapLevelObjectTopChanger.h"

namespace game {

// With a top of its own for each state.
class SagaMapLevelObjectTop : public BaseSagaMapLevelObjectTopChanger {
 public:
  Ref<GameObject> selected, locked, unlocked;

  void ChangeTop(ESagaMapObjectState state) override;
  void Press() override;
};

}  // namespace game
