#pragma once
#include <functional>
#include <vector>

#include "game/common/Game.h"

namespace game {

// The buttons below a won ball: one takes it, the other also chooses it. The configuration selects one of three
// layouts.
class SkinRewardButtonsTypeSwitch : public Component {
 public:
  Ref<GameObject> type0, type1, type2;
  std::vector<Ref<Button>> chestClaimButtons, chestEquipButtons;  // one for each layout
  std::vector<Ref<Button>> onlyButtons;  // one for each layout, in place of a claim button that is alone; may be empty
  float besideTheOther = -47.7f;         // X of the claim button beside the equip button

  void Setup();
  Ref<Button> ClaimButton() const;  // the visible button
  // Shows both buttons for a ball if the shop is enabled. Otherwise the claim button is alone in the middle.
  void ConfigureChestReward(bool offersToEquip, const std::function<void()>& claim, const std::function<void()>& equip);

 private:
  void OnEnabled() override { Setup(); }
};

}  // namespace game
