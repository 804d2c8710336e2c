/*
 * Shows skins in a row that the finger drags sideways and that comes to rest on one item. Each
 * frame, Follow turns the touch into a target, OnFrame limits it and eases the row towards it, and
 * the item nearest the target becomes the chosen one. ShowChosen then refreshes the description
 * and the buttons. Indices here are places in buttons_, and the last applied one is kept in
 * Preferences for each skin type.
 */
#include "spare/home/SideScrollPanel.h"

#include <algorithm>

#include "engine/input/Pointer.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/home/ballshop/SkinManager.h"
#include "game/save/CurrencyManager.h"
#include "spare/home/ShopButton.h"

namespace game {
static constexpr float step = 250;  // distance between two items

const char* SideScrollPanel::Key() const { return skinType == SkinType::Skin ? "SMenu_Skin" : "SMenu_Splash"; }

void SideScrollPanel::OnCreated() {
  buttons_ = nativeContainer->Object().FindAllBelow<ShopButton>();
  // Items stand at 0, 250, 500 and so on, so moving the row to -500 brings the third one to the
  // front.
  float x = 0;
  for (const Ref<ShopButton>& item : buttons_) {
    item->Place().SetParent(scrollableContainer->Place(), Transform::Keep::Local);
    item->interactable = false;
    item->Get<Rect>()->SetPosition({x, 0});
    x += step;
  }
  applyButton->Clicked.Add(this, &SideScrollPanel::ApplySkin);
  closeButton->Clicked.Add(this, &SideScrollPanel::ResetSkin);
  buyButton->Clicked.Add(this, &SideScrollPanel::BuyItem);
  // Comes last, because it needs the filled list.
  UpdatePanel();
}

void SideScrollPanel::UpdatePanel() {
  if (buttons_.empty()) return;
  // Dragging is blocked until the row has travelled to the stored item.
  isFirstItemReached_ = false;
  const int last = static_cast<int>(buttons_.size()) - 1;
  // The stored index may not fit the present list, so it is limited. Despite its name,
  // appliedItemIndex_ is the item now in front, applied or not; baseItemIndex_ keeps the stored
  // one.
  baseItemIndex_ = appliedItemIndex_ = std::clamp(Preferences::GetInt(Key()), 0, last);
  targeteCoordX_ = -step * static_cast<float>(appliedItemIndex_);
  ShowChosen();
  const Ref<SkinManager> skins = SkinManager::Instance();
  if (!skins) return;
  constexpr int firstSplash = 11;
  const int splash = skins->currentSkinPlatform;
  // Splash numbers are shifted against the list: 14 is at index 3, while 0 stands for index 0.
  const int inUse = skinType == SkinType::Skin ? skins->currentSkin : splash == 0 ? 0 : splash - firstSplash;
  // A skin without a place in this list leaves the mark where it is.
  if (inUse >= 0 && inUse <= last) SetSelection(*buttons_[static_cast<std::size_t>(inUse)]);
}

void SideScrollPanel::ShowButtons() {
  // The two buttons replace each other: apply for an unlocked item, close for a locked one.
  const bool canApply = buttons_[static_cast<std::size_t>(appliedItemIndex_)]->IsUnblocked();
  applyButton->Object().SetActive(canApply);
  closeButton->Object().SetActive(!canApply);
}

// ---- touches ----

void SideScrollPanel::OnFrame() {
  if (buttons_.empty()) return;
  Follow();
  const float width = step * static_cast<float>(buttons_.size());
  // Keeps the target between the first and the last item: with four items, from -750 to 0.
  targeteCoordX_ = std::clamp(targeteCoordX_, step - width, 0.0f);
  // Rounds to the nearest item: a target of -600 gives 2.
  const int item = -RoundToInt(targeteCoordX_ / step);
  const Vec2 place = scrollableContainer->Position();
  // Goes a fifth of the remaining way in each frame: from 0 towards -250, first to -50, then to
  // -90.
  const Vec2 next = place + (Vec2{targeteCoordX_, 0} - place) * 0.2f;
  scrollableContainer->SetPosition(next);
  if (std::abs(next.x - targeteCoordX_) < 5) isFirstItemReached_ = true;
  // Only on a change, so the preview starts once for each item and not in each frame.
  if (item != appliedItemIndex_) Choose(item);
}

void SideScrollPanel::Follow() {
  if (Pointer::WasPressed()) isBaseCoordDefined_ = false;  // another finger may have taken over
  if (Pointer::IsHeld() && isFirstItemReached_) {
    const float finger = Pointer::Position().x;
    // The first frame of a touch records where the finger and the row were; later frames measure
    // from there.
    if (!std::exchange(isBaseCoordDefined_, true)) {
      touchPivotCoordX_ = finger;
      baseCoordX_ = scrollableContainer->Position().x;
    }
    // The row moves twice as far as the finger: 100 to the left shifts the target by -200.
    targeteCoordX_ = baseCoordX_ + 2 * (finger - touchPivotCoordX_);
  } else if (!Pointer::IsHeld() && std::exchange(isBaseCoordDefined_, false)) {
    // On release the target goes to the exact place of the item in front.
    targeteCoordX_ = -step * static_cast<float>(appliedItemIndex_);
  }
}

void SideScrollPanel::Choose(int index) {
  appliedItemIndex_ = index;
  buttons_[static_cast<std::size_t>(index)]->PreviewSkin();
  ShowChosen();
}
void SideScrollPanel::ShowChosen() {
  const ShopButton& item = *buttons_[static_cast<std::size_t>(appliedItemIndex_)];
  const bool isBought = item.IsUnblocked();
  isBought ? HideDescription() : ShowDescription(item.GetDescription(), item.GetStats());
  // Buying needs a locked item and enough coins.
  buyButton->SetInteractable(!isBought && CurrencyManager::GetCurrency() >= item.price);
  ShowButtons();
}

// ---- texts and buttons ----

void SideScrollPanel::ShowDescription(const std::string& text, const std::string& stats) {
  if (description) description->SetActive(true);
  if (descriptionText) descriptionText->SetText(text);
  if (statsText) statsText->SetText(stats);
}
void SideScrollPanel::HideDescription() {
  if (description) description->SetActive(false);
}

void SideScrollPanel::SetSelection(ShopButton& item) {
  if (selectionTransform) item.TakeMark(*selectionTransform);
}

void SideScrollPanel::ApplySkin() {
  if (buttons_.empty()) return;
  ShopButton& item = *buttons_[static_cast<std::size_t>(appliedItemIndex_)];
  item.ApplySkin();
  SetSelection(item);
  // UpdatePanel reads this index when it next runs.
  Preferences::Set(Key(), appliedItemIndex_);
}

void SideScrollPanel::ResetSkin() {
  Object().SetActive(true);
  if (buttons_.empty()) return;
  // Goes back to the item that was stored when UpdatePanel last ran.
  buttons_[static_cast<std::size_t>(baseItemIndex_)]->ApplySkin();
}

void SideScrollPanel::BuyItem() {
  if (buttons_.empty()) return;
  ShopButton& item = *buttons_[static_cast<std::size_t>(appliedItemIndex_)];
  item.BuySkin();
  // BuySkin does nothing when the coins don't suffice; the item is then still locked, and the mark
  // must stay.
  if (!item.IsUnblocked()) return;
  // The item is now unlocked, so the description goes away and the apply button replaces the close
  // button.
  ShowChosen();
  SetSelection(item);
}

}  // namespace game
