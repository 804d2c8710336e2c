#pragma once
#include "game/Game.h"
#include "game/meta/rewards/skins/SkinData.h"

namespace game {

// For a tab of the shop: a badge that is there while its page has a new ball that the player has not tried.
class SkinShopTabNotificationWidget : public Component {
 public:
  ESkinType skinType = ESkinType::CURRENCY;
  Ref<GameObject> notificationObject;  // the badge

  void RefreshNotification();  // also by itself, whenever it wakes up

 private:
  void OnEnabled() override { RefreshNotification(); }
  void OnDisabled() override;
};

}  // namespace game
