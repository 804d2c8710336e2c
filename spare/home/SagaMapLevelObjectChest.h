#pragma once
#include "game/home/mapchests/BaseSagaMapLevelObjectChest.h"

namespace game {

// The chest beside a level on the map. Has one object for the closed and one for the open chest.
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
