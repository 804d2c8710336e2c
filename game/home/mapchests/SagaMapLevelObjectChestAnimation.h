#pragma once
#include <vector>

#include "game/home/mapchests/BaseSagaMapLevelObjectChest.h"

namespace engine {
class Animator;
}

namespace game {

// A chest with an animated lid. It has two looks: one for a new ball, one for coins.
class SagaMapLevelObjectChestAnimation : public BaseSagaMapLevelObjectChest {
 public:
  static constexpr const char *CLOSE_CHEST_TRIGGER = "CloseChest", *OPENED_CHEST_TRIGGER = "OpenedChest",
                              *OPENING_CHEST_TRIGGER = "OpeningChest";
  Ref<engine::Animator> animator;  // has these triggers, and the states "Closed" and "Opened"
  std::vector<Ref<GameObject>> skinChestVisuals;
  Ref<GameObject> coinChestClosed, coinChestOpened;  // the closed one can have a SagaMapChestTween
  Ref<GameObject> videoSign;     // shown while the chest is closed and opens only for a video; may be null
  Ref<Transform> coinChestRoot;  // turned to `coinChestWorldYaw`
  float coinChestWorldYaw = 0;   // degrees

  std::string ValidateReferences() const override;
  void ActivateClosedChest() override;
  void ActivateOpenedChest() override;
  void OpenChest() { ActivateOpenedChest(); }
  void SetCoinChestIdle(bool playing);  // lets the chest hop if it has a SagaMapChestTween

  // ---- for callers outside this game ----
  void ActiveOpeningChest();  // opens the lid; for animation events

 private:
  void OnEnabled() override;
  void ShowChestVariant(bool opened);
};

}  // namespace game
