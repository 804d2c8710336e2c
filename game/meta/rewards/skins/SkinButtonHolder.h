#pragma once
#include <vector>

#include "game/Game.h"
#include "game/meta/rewards/skins/SkinData.h"

namespace game {
class SkinBuyButton;

// What stands below a page of the shop: the ways to win one of its balls.
class SkinButtonHolder : public Component {
 public:
  ESkinType m_SkinType = ESkinType::CURRENCY;
  std::vector<Ref<SkinBuyButton>> skinBuyButtons;

  void OpenSkinButtons();
  void OpenMissingButtons();  // only those that cannot be tapped now
  void CloseSkinButtons();    // points at them, for a player who has tapped a locked ball
  void ActivateBuyButtons(bool shown);
  void LaunchSkinBuy();
  void UpdateBuyButtons(SkinData& skin);
  void UpdateRVTimer(double remaining);  // seconds
};

}  // namespace game
