#pragma once
#include <vector>

#include "game/meta/saga/map/BaseSagaMapLevelObjectChest.h"

namespace engine {
class Animator;
}

namespace game {

// With one lid that moves, and two looks: one for a new ball, one for coins.
class SagaMapLevelObjectChestAnimation : public BaseSagaMapLevelObjectChest {
 public:
  // Has the states "Closed" and "Opened", and the triggers "CloseChest", "OpenedChest" and "OpeningChest".
  Ref<engine::Animator> animator;
  std::vector<Ref<GameObject>> skinChestVisuals;
  Ref<GameObject> coinChestClosed, coinChestOpened;  // the closed one can have a SagaMapChestTween
  Ref<Transform> coinChestRoot;
  float coinChestWorldYaw = 0;

  std::string ValidateReferences() const override;
  void ActivateClosedChest() override;
  void ActivateOpenedChest() override;

 private:
  void OnEnabled() override;
  void ShowChestVariant(bool opened);
  void SetCoinChestIdle(bool playing);
};

}  // namespace game
