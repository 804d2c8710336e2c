#pragma once
#include <vector>

#include "game/common/Game.h"
#include "game/run/ballskins/SkinData.h"

namespace game {
class SkinBuyButton;

// The buttons below a page of the ball shop, such as the one that sells a random ball of this page.
class SkinButtonHolder : public Component {
 public:
  ESkinType m_SkinType = ESkinType::CURRENCY;
  std::vector<Ref<SkinBuyButton>> skinBuyButtons;

  void OpenSkinButtons();
  void OpenMissingButtons();  // shows hidden buttons, and enables disabled ones
  void CloseSkinButtons();    // closes nothing: shows the buttons and makes them pulse, after a tap on a locked ball
  void ActivateBuyButtons(bool shown);
  void LaunchSkinBuy();
  void UpdateBuyButtons(SkinData& skin);
  void UpdateRVTimer(double remaining);  // seconds
};

}  // namespace game
