#pragma once
#include "game/common/Game.h"

namespace game {

// Opens the skin shop from the map. Shows a badge while there are new skins.
class SagaMapShopButton : public Component {
 public:
  Ref<GameObject> newSkinNotification;  // the badge
  bool doNotification = true;
  bool isOnNavBar = true;  // updates the badge when the navigation bar appears; false: when the map appears
  // True: the badge disappears when the player has seen the shop. False: it stays until every new skin was chosen once.
  bool clearsWhenSeen = false;

  void OpenShopMenu();
  void UpdateShopButtonVisuals();
  void UpdateNotification();

 private:
  void OnStart() override;
};

}  // namespace game
