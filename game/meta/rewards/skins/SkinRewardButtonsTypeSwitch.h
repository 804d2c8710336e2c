#pragma once
#include <functional>
#include <vector>

#include "game/Game.h"

namespace game {

// The buttons under a ball that was won: to take it, and to put it on at once. The configuration chooses among three
// layouts.
class SkinRewardButtonsTypeSwitch : public Component {
 public:
  Ref<GameObject> type0, type1, type2;
  std::vector<Ref<Button>> chestClaimButtons, chestEquipButtons;  // one of each for a layout
  std::vector<Ref<Button>> onlyButtons;                           // each claim button when it stands alone; may be none
  float besideTheOther = -47.7f;                                  // where the first one stands when there are both

  void Setup();
  Ref<Button> ClaimButton() const;  // of the chosen layout, as it is shown
  // Only a ball can be put on, and only while there is a shop of balls; else the other button stands in the middle.
  void ConfigureChestReward(bool offersToEquip, const std::function<void()>& claim, const std::function<void()>& equip);

 private:
  void OnEnabled() override { Setup(); }
};

}  // namespace game
