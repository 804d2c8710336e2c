#include "game/home/ballshop/SkinButtonHolder.h"

#include "engine/scene/GameObject.h"
#include "game/home/ballshop/SkinBuyButtons.h"

namespace game {

void SkinButtonHolder::OpenSkinButtons() {
  for (const Ref<SkinBuyButton>& button : skinBuyButtons) button->LaunchOpenAnimation();
}
void SkinButtonHolder::OpenMissingButtons() {
  for (const Ref<SkinBuyButton>& button : skinBuyButtons) {
    if (button->IsOpen()) continue;
    const bool wasGrey = button->Object().IsActive();
    button->ActivateBuyButton(false);
    button->LaunchOpenAnimation();
    if (wasGrey) button->FinishOpenAnimation();  // restores the colours without an animation
  }
}
void SkinButtonHolder::CloseSkinButtons() {
  for (const Ref<SkinBuyButton>& button : skinBuyButtons) button->LaunchLockedAnimation();
}
void SkinButtonHolder::ActivateBuyButtons(bool shown) {
  for (const Ref<SkinBuyButton>& button : skinBuyButtons) button->ActivateBuyButton(shown);
}
void SkinButtonHolder::LaunchSkinBuy() {
  for (const Ref<SkinBuyButton>& button : skinBuyButtons) button->BuySkin();
}
void SkinButtonHolder::UpdateBuyButtons(SkinData& skin) {
  for (const Ref<SkinBuyButton>& button : skinBuyButtons) button->UpdateBuyButton(skin);
}
void SkinButtonHolder::UpdateRVTimer(double remaining) {
  for (const Ref<SkinBuyButton>& button : skinBuyButtons) {
    if (auto* const video = dynamic_cast<RVSkinBuyButton*>(button.Get())) video->UpdateBuyTimer(remaining);
  }
}

}  // namespace game
