/*
 * Switches one chest between its closed and opened look and passes taps on through OnClick. A tap
 * opens nothing by itself: the subscriber decides and calls Open with the reward.
 */
#include "spare/home/ChestItemView.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"

namespace game {

void ChestItemView::OnCreated() { button->Clicked.Add(this, &ChestItemView::OnButtonClick); }
void ChestItemView::Enable() { button->SetInteractable(true); }
void ChestItemView::Disable() { button->SetInteractable(false); }

// Leaves the button as it is; the owner must call Enable or Disable afterwards.
void ChestItemView::Init() {
  Opened = false;
  rewardIconImage->Object().SetActive(false);
  rewardIconBigImage->Object().SetActive(false);
  rewardText->Object().SetActive(false);
  chestIcon->SetActive(true);
}

void ChestItemView::Open(const PanelChest& chest) {
  Opened = true;
  Disable();
  chestIcon->SetActive(false);
  const bool isCounted = chest.Currency->IsConsumable;
  // A counted reward uses the small icon with its amount, a single item the big icon without text.
  const Ref<Picture> icon = isCounted ? rewardIconImage : rewardIconBigImage;
  icon->SetSprite(chest.Currency->ChestSprite);
  icon->Object().SetActive(true);
  rewardText->SetText(std::to_string(chest.Value));
  rewardText->Object().SetActive(isCounted);
}

}  // namespace game
