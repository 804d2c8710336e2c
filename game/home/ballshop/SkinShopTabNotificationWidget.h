#pragma once
#include "game/common/Game.h"
#include "game/run/ballskins/SkinData.h"

namespace game {

// For a tab of the shop: shows a badge if the tab's page has a ball that the player owns but has never selected.
class SkinShopTabNotificationWidget : public Component {
 public:
  ESkinType skinType = ESkinType::CURRENCY;
  Ref<GameObject> notificationObject;  // the badge

  void RefreshNotification();  // also called when the object is enabled

 private:
  void OnEnabled() override { RefreshNotification(); }
  void OnDisabled() override;
};

}  // namespace game
