#pragma once
#include "game/Game.h"

namespace game {

// Opens the skin shop from the map, and has a badge while there are new skins.
class SagaMapShopButton : public Component {
 public:
  Ref<GameObject> newSkinNotification;  // the badge
  bool doNotification = true;
  bool isOnNavBar = true;  // its badge is looked after whenever the bar is shown; else whenever the map is

  void OpenShopMenu();
  void UpdateShopButtonVisuals();
  void UpdateNotification();

 private:
  void OnStart() override;
};

}  // namespace game
