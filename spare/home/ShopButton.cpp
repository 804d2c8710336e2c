/*
 * Runs one item of a skin menu: shows whether it is locked, sells it and applies it. IsUnblocked
 * decides nearly everything here, from the overlay to whether ApplySkin works. Item numbers begin
 * with the free item 0, so item n belongs to challenge n - 1.
 */
#include "spare/home/ShopButton.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Picture.h"
#include "game/common/helpers/Objects.h"
#include "game/home/ballshop/SkinManager.h"
#include "game/run/ballskins/ChallengeManager.h"
#include "game/save/CurrencyManager.h"

namespace game {

void ShopButton::OnStart() {
  if (isNewSkinMenu) Show(overlay, !IsUnblocked());
  // The test for item 0 comes first, because it has no challenge and would give the index -1.
  if (iD == 0 || IsUnblocked() || !ChallengeManager::ChallengeAvailable(iD - 1) || !progressionBarImage) return;
  const auto needed = static_cast<float>(ChallengeManager::tasks[static_cast<std::size_t>(iD - 1)].value);
  // A count of 3 out of 10 fills the bar to 0.3.
  progressionBarImage->SetFill(static_cast<float>(ChallengeManager::Counter(iD - 1)) / needed);
  progressionBarImage->Object().SetActive(true);
}

void ShopButton::OnFrame() {
  // The new menu sets its overlay once in OnStart; the older one refreshes it here in each frame.
  if (isNewSkinMenu) return;
  Show(overlay, !IsUnblocked());
  // All items share one mark, so the item in use takes it over, and only when it is not already
  // there.
  if (selectBg && IsInUse() && selectBg->Parent().Get() != &Place()) TakeMark(*selectBg);
}

void ShopButton::TakeMark(Transform& mark) {
  mark.SetParent(Place(), Transform::Keep::Local);
  // The local position is kept from the old parent, so it is set to zero on the new one.
  if (const Ref<Rect> area = mark.Get<Rect>()) area->SetPosition({});
}

bool ShopButton::IsInUse() const {
  const Ref<SkinManager> skins = SkinManager::Instance();
  if (!skins) return false;
  // isPlatform wins if both flags are set.
  return iD == (isPlatform ? skins->currentSkinPlatform : isColumn ? skins->currentSkinColumn : skins->currentSkin);
}

bool ShopButton::IsUnblocked() const {
  return iD == 0 || ChallengeManager::isChallengeDone(iD - 1) || ChallengeManager::WasBought(iD - 1);
}

void ShopButton::Clicked() {
  // SideScrollPanel clears the flag, so that a tap on an item in its list applies nothing.
  if (interactable) ApplySkin();
}
void ShopButton::ApplySkin() {
  const Ref<SkinManager> skins = SkinManager::Instance();
  if (!skins || !IsUnblocked()) return;
  if (isPlatform) skins->SetSkinPlatform(iD);
  if (isColumn) skins->SetSkinColumn(iD);
}
void ShopButton::PreviewSkin() {
  const Ref<SkinManager> skins = SkinManager::Instance();
  if (skins && isPlatform) skins->PreviewSplash(iD);
}

void ShopButton::BuySkin() {
  // Keeps an owned item from being paid for twice, and keeps item 0 away from the index -1 below.
  if (IsUnblocked() || CurrencyManager::GetCurrency() < price) return;
  CurrencyManager::AddCurrency(-price);
  // Must come before ApplySkin, which refuses a locked item.
  ChallengeManager::SetChallengeStatus(iD - 1, true);
  Show(overlay, false);
  if (progressionBarImage) progressionBarImage->Object().SetActive(false);
  Show(priceBlock, false);
  ApplySkin();
}

std::string ShopButton::GetDescription() const { return ChallengeManager::Describe(iD - 1); }
std::string ShopButton::GetStats() const {
  const auto task = static_cast<std::size_t>(iD - 1);
  // Item 0 has no task, and an item beyond the list gets an empty text too.
  const bool isThere = iD > 0 && task < ChallengeManager::tasks.size();
  return isThere ? Format("{} / {}", ChallengeManager::Counter(iD - 1), ChallengeManager::tasks[task].value) : "";
}

}  // namespace game
