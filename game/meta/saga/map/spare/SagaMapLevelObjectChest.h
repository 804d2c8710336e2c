#pragma once
#include "game/meta/saga/map/BaseSagaMapLevelObjectChest.h"

namespace game {

// Has a separate object for each state.
class SagaMapLevelObjectChest : public BaseSagaMapLevelObjectChest {
 public:
  Ref<GameObject> chestOpenAnim;  // must have a SagaMapChestOpenningTween
  Ref<GameObject> chestClosed, chestOpened;

  std::string ValidateReferences() const override;
  void ActivateClosedChest() override { Show(false); }
  void ActivateOpenedChest() override { Show(true); }

 private:
  void Show(bool opened);
};

}  // namespace game
