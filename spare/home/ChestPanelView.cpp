/*
 * Runs a round of chests from Init to Complete. A tap draws a reward, opens the chest, updates the
 * counter and uses up a key; RemoveKey then refreshes the chests and offers the ways on. Keys and
 * remaining rewards are the shared state that decides what can be tapped. Closing reveals the
 * leftover rewards, and Complete reports only the ones that were won.
 */
#include "spare/home/ChestPanelView.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "base/Errors.h"
#include "base/Log.h"
#include "base/Random.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "spare/parts/TuftCurrencyExplosion.h"

namespace game {

void ChestCurrencyView::Init(const std::string& sprite) {
  iconImage->SetSprite(sprite);
  SetAmount(0);
}
void ChestCurrencyView::SetAmount(int amount) { amountText->SetText(std::to_string(amount)); }

void ChestPanelView::OnCreated() {
  latest = *this;
  for (const Ref<ChestItemView>& item : chestItemViews) {
    item->OnClick.Add(this, &ChestPanelView::OnChestItemViewClick);
  }
  rvButton->Clicked.Add(this, &ChestPanelView::OnRVButtonClick);
  closeButton->Clicked.Add(this, &ChestPanelView::OnCloseButtonClick);
  // Init sets isOpen_ before it activates the object, so if this method first runs during that
  // activation, the panel stays visible.
  if (!isOpen_) Object().SetActive(false);
}

void ChestPanelView::Init(int keyCount, const std::vector<Currency>& currencies, std::vector<PanelChest> chestsToDraw,
                          const Currency& topCurrency) {
  // Checked before any state changes, because later code dereferences these pointers without a
  // test. Only `topCurrency` may be null.
  for (const Currency& currency : currencies) base::Given(currency, "currencies");
  for (const PanelChest& chest : chestsToDraw) base::Given(chest.Currency, "Currency");
  // Ends a round that is still open, so its rewards are reported before the lists below are
  // cleared.
  Complete();
  presentation_.Next();
  isOpen_ = true;
  Object().SetActive(true);
  chests_ = std::move(chestsToDraw);
  rewardedChests_.clear();
  rVCount_ = 0;
  for (const Counter& counter : std::exchange(counters_, {})) counter.view->Object().Destroy();
  for (const Ref<GameObject>& key : std::exchange(keys_, {})) key->Destroy();

  LogInfo("INIT CHEST CURRENCIES");
  topImage->Object().SetActive(topCurrency != nullptr);
  if (topCurrency) topImage->SetSprite(topCurrency->ChestSprite);
  for (const Currency& currency : currencies) {
    if (currency->IsConsumable) AddCounter(currency);
  }
  for (const Ref<ChestItemView>& item : chestItemViews) item->Init();
  // A video still unanswered from the previous round would otherwise leave both buttons disabled.
  SetInteractable(true);
  // Comes last, because it decides which chests can be tapped from the new rewards and the reset
  // chests.
  AddKeys(keyCount);
}

void ChestPanelView::AddCounter(const Currency& currency) {
  const Ref<ChestCurrencyView> view = currencyTemplate.Copy(currencyContainer).FindBelow<ChestCurrencyView>();
  view->Init(currency->CollectSprite);
  counters_.push_back({currency, view});
}

// ---- keys ----

void ChestPanelView::AddKeys(int count) {
  for (int i = 0; i < count; ++i) keys_.push_back(keyTemplate.Copy(keyContainer));
  // Hides both buttons first; ShowWaysOn brings them back if there is still nothing to open, for
  // instance with a count of 0.
  HideRVButton();
  HideCloseButton();
  RefreshChestItemViews();
  ShowWaysOn();
}
void ChestPanelView::RemoveKey() {
  if (keys_.empty()) return;
  keys_.back()->Destroy();
  keys_.pop_back();
  RefreshChestItemViews();
  ShowWaysOn();
}
void ChestPanelView::RefreshChestItemViews() {
  for (const Ref<ChestItemView>& item : chestItemViews) {
    !keys_.empty() && !chests_.empty() && !item->Opened ? item->Enable() : item->Disable();
  }
}

void ChestPanelView::SwitchRVButton(bool shown) {
  // The button and the row of keys replace each other, as do the close button and the key text
  // below.
  rvButton->Object().SetActive(shown);
  keyContainer->Object().SetActive(!shown);
}
void ChestPanelView::SwitchCloseButton(bool shown) {
  closeButton->Object().SetActive(shown);
  keyText->Object().SetActive(!shown);
}

// ---- chests ----

void ChestPanelView::OnChestItemViewClick(ChestItemView& item) {
  if (keys_.empty() || chests_.empty() || item.Opened) return;
  // The reward leaves chests_ and the item is marked as opened before RemoveKey, which judges from
  // both whether anything is left to open.
  const PanelChest chest = Draw();
  item.Open(chest);
  if (chest.Currency->IsConsumable) Count(chest, item);
  rewardedChests_.push_back(chest);
  RemoveKey();
}

// True if a chest and a reward are left. There may be more or fewer rewards than chests.
bool ChestPanelView::HasClosedChest() const {
  return !chests_.empty() && !std::ranges::all_of(chestItemViews, [](const auto& item) { return item->Opened; });
}

void ChestPanelView::ShowWaysOn() {
  if (!keys_.empty() && HasClosedChest()) return;
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  // The video is offered only while it could still open a chest; the close button appears in
  // either case.
  if (rVCount_ < 1 && HasClosedChest() && ads && ads->IsVideoReady()) ShowRVButton();
  ShowCloseButton();
}

// Draws by weight and removes the reward. With weights 1 and 3 and a random value of 0.5, rest
// starts at 2, falls to 1, then to -2, so the second is taken. chests_ must not be empty.
PanelChest ChestPanelView::Draw() {
  float total = 0;
  for (const PanelChest& chest : chests_) total += chest.Weight;
  float rest = static_cast<float>(Random::Shared().Real()) * total;
  auto drawn = std::ranges::find_if(chests_, [&rest](const PanelChest& chest) { return (rest -= chest.Weight) < 0; });
  // Rounding can leave rest at 0 or above after the last weight; the last reward is taken then.
  if (drawn == chests_.end()) --drawn;
  const PanelChest chest = *drawn;
  chests_.erase(drawn);
  return chest;
}

void ChestPanelView::Count(const PanelChest& chest, ChestItemView& item) {
  constexpr int mostIcons = 50;
  // Compares pointers, not content: the chest must share the very currency object that was given
  // to Init, or nothing is counted.
  const auto counter = std::ranges::find(counters_, chest.Currency, &Counter::currency);
  if (counter == counters_.end()) return;
  counter->amount += chest.Value;
  counter->view->SetAmount(counter->amount);
  if (!currencyExplosion) return;
  currencyExplosion->SetSprite(chest.Currency->CollectSprite);
  // Only the icons are capped: a value of 120 adds 120 to the counter but sends 50 icons.
  currencyExplosion->Trigger(std::min(chest.Value, mostIcons), item.rewardIconImage->Get<Rect>(),
                             counter->view->iconImage->Get<Rect>());
}

// ---- all keys are used ----

void ChestPanelView::SetInteractable(bool interactable) {
  for (const Ref<Button>& button : {rvButton, closeButton}) button->SetInteractable(interactable);
}

void ChestPanelView::OnRVButtonClick() {
  constexpr int keysForVideo = 3;
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  if (!ads) return;
  SetInteractable(false);  // until the video has ended
  const auto answered = [this](bool watched) {
    SetInteractable(true);
    if (!watched) return;
    // Counted only when watched, so a video that was broken off can be tried again.
    ++rVCount_;
    AddKeys(keysForVideo);
  };
  ads->ShowVideo(presentation_.Only(answered), "ChestRV");
}

// Shows the content of the other chests.
void ChestPanelView::OnCloseButtonClick() {
  constexpr float untilClosed = 1.5f;
  presentation_.Next();
  HideRVButton();
  HideCloseButton();
  for (const Ref<ChestItemView>& item : chestItemViews) {
    if (item->Opened || chests_.empty()) continue;
    // These rewards are only shown. They are not added to rewardedChests_, so OnComplete does not
    // report them.
    item->Open(chests_.back());
    chests_.pop_back();
  }
  CallAfter(this, RealSeconds(untilClosed), presentation_.Only([this] { Complete(); }));
}

void ChestPanelView::Complete() {
  // Lets only one call per opening through. Hiding the object below leads back here through
  // OnDisabled, and that call returns at once.
  if (!std::exchange(isOpen_, false)) return;
  if (currencyExplosion) currencyExplosion->Stop();
  // The list is moved out first, so a subscriber that calls Init can clear the member without
  // touching the rewards it is reading.
  OnComplete.Raise(std::exchange(rewardedChests_, {}));
  if (!isOpen_) Object().SetActive(false);  // a subscriber may have opened the panel again
}

}  // namespace game
