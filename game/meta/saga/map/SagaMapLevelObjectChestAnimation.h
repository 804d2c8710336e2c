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
  static constexpr const char *CLOSE_CHEST_TRIGGER = "CloseChest", *OPENED_CHEST_TRIGGER = "OpenedChest",
                              *OPENING_CHEST_TRIGGER = "OpeningChest";
  Ref<engine::Animator> animator;  // has these triggers, and the states "Closed" and "Opened"
  std::vector<Ref<GameObject>> skinChestVisuals;
  Ref<GameObject> coinChestClosed, coinChestOpened;  // the closed one can have a SagaMapChestTween
  Ref<GameObject> videoSign;  // shown while the chest is closed and opens only for a video; may be null
  Ref<Transform> coinChestRoot;
  float coinChestWorldYaw = 0;

  std::string ValidateReferences() const override;
  void ActivateClosedChest() override;
  void ActivateOpenedChest() override;
  void OpenChest() { ActivateOpenedChest(); }
  void ActiveOpeningChest();            // the lid moves; for animations that call out
  void SetCoinChestIdle(bool playing);  // it hops, when it has a SagaMapChestTween

 private:
  void OnEnabled() override;
  void ShowChestVariant(bool opened);
};

}  // namespace game
