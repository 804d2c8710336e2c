/*
 * Shows the configured layout and connects the buttons of a won ball. ConfigureChestReward
 * prepares the buttons of all layouts alike, so it need not know which one is visible. ClaimButton
 * relies on the active states that it leaves behind.
 */
#include "game/run/ballskins/SkinRewardButtonsTypeSwitch.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "game/common/config/Config.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/config/SkinConfigs.h"

namespace game {

void SkinRewardButtonsTypeSwitch::Setup() {
  const Ref<GameObject> layouts[] = {type0, type1, type2};
  const int chosen = Config<SkinRewardButtons>().Type;
  // A Type outside 0 to 2 hides all three layouts.
  for (int i = 0; i < 3; ++i) {
    if (layouts[i]) layouts[i]->SetActive(i == chosen);
  }
}

Ref<Button> SkinRewardButtonsTypeSwitch::ClaimButton() const {
  // A negative Type becomes a huge index here, fails both range checks and gives null.
  const auto chosen = static_cast<std::size_t>(Config<SkinRewardButtons>().Type);
  if (chosen < onlyButtons.size() && onlyButtons[chosen]->Object().IsActive()) return onlyButtons[chosen];
  return chosen < chestClaimButtons.size() ? chestClaimButtons[chosen] : nullptr;
}

void SkinRewardButtonsTypeSwitch::ConfigureChestReward(bool offersToEquip, const std::function<void()>& claim,
                                                       const std::function<void()>& equip) {
  // Without a shop, the choice would not last.
  const bool canEquip = offersToEquip && Config<KWZCasualUIConfig>().SkinShop;
  for (std::size_t i = 0; i < std::min(chestClaimButtons.size(), chestEquipButtons.size()); ++i) {
    Button &take = *chestClaimButtons[i], &wear = *chestEquipButtons[i];
    // Drops the handlers of an earlier call, or one click would also run the previous claim.
    take.Clicked = {};
    take.Clicked.Add(this, claim);
    wear.Clicked = {};
    wear.Clicked.Add(this, equip);
    wear.Object().SetActive(canEquip);
    take.Area().SetPosition({canEquip ? besideTheOther : 0, take.Area().Position().y});
    // Without a button of its own for this case, the layout keeps its claim button visible, in the
    // middle. Otherwise exactly one of the two is active.
    if (i >= onlyButtons.size()) continue;
    Button& only = *onlyButtons[i];
    only.Clicked = {};
    only.Clicked.Add(this, claim);
    only.Object().SetActive(!canEquip);
    take.Object().SetActive(canEquip);
  }
}

}  // namespace game
