#pragma once
#include <vector>

#include "game/Game.h"
#include "game/meta/rewards/skins/SkinData.h"

namespace game {
class SkinBuyButton;

// The buttons below a page of the ball shop. The player presses one of them to win a ball of this page.
class SkinButtonHolder : public Component {
 public:
  ESkinType m_SkinType = ESkinType::CURRENCY;
  std::vector<Ref<SkinBuyButton>> skinBuyButtons;

  void OpenSkinButtons();
  void OpenMissingButtons();  // opens the buttons that are not open yet
  void CloseSkinButtons();    // highlights the buttons after a tap on a locked ball
  void ActivateBuyButtons(bool shown);
  void LaunchSkinBuy();
  void UpdateBuyButtons(SkinData& skin);
  void UpdateRVTimer(double remaining);  // seconds
};

}  // namespace game
