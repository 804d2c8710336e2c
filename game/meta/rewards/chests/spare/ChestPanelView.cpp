#include "game/meta/rewards/chests/spare/ChestPanelView.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "base/Log.h"
#include "base/Random.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/flow/VortelAdsManager.h"
#include "game/ui/kits/TuftCurrencyExplosion.h"

namespace game {

void ChestPanelView::OnCreated() {
  for (const Ref<ChestItemView>& item : chestItemViews) {
    item->OnClick.Add(this, &ChestPanelView::OnChestItemViewClick);
  }
  rvButton->Clicked.Add(this, &ChestPanelView::OnRVButtonClick);
  closeButton->Clicked.Add(this, &ChestPanelView::OnCloseButtonClick);
  if (!isOpen) Object().SetActive(false);
}

void ChestPanelView::Init(int keyCount, const std::vector<Currency>& currencies, std::vector<PanelChest> chestsToDraw,
                          const Currency& topCurrency) {
  presentation.Next();
  isOpen = true;
  Object().SetActive(true);
  chests = std::move(chestsToDraw);
  rewardedChests.clear();
  rVCount = 0;
  for (const Counter& counter : std::exchange(counters, {})) counter.view->Object().Destroy();
  for (const Ref<GameObject>& key : std::exchange(keys, {})) key->Destroy();

  LogInfo("INIT CHEST CURRENCIES");
  topImage->Object().SetActive(topCurrency != nullptr);
  if (topCurrency) topImage->SetSprite(topCurrency->ChestSprite);
  for (const Currency& currency : currencies) {
    if (currency->IsConsumable) AddCounter(currency);
  }
  for (const Ref<ChestItemView>& item : chestItemViews) item->Init();
  AddKeys(keyCount);
  ShowRVButton(false);
  ShowCloseButton(false);
}

void ChestPanelView::AddCounter(const Currency& currency) {
  const Ref<ChestCurrencyView> view = currencyTemplate.Copy(currencyContainer).FindBelow<ChestCurrencyView>();
  view->iconImage->SetSprite(currency->CollectSprite);
  view->amountText->SetText("0");
  counters.push_back({currency, view});
}

// ---- keys ----

void ChestPanelView::AddKeys(int count) {
  for (int i = 0; i < count; ++i) keys.push_back(keyTemplate.Copy(keyContainer));
  RefreshChestItemViews();
}
void ChestPanelView::RemoveKey() {
  keys.back()->Destroy();
  keys.pop_back();
}
void ChestPanelView::RefreshChestItemViews() {
  for (const Ref<ChestItemView>& item : chestItemViews) {
    item->button->SetInteractable(!keys.empty() && !chests.empty() && !item->Opened);
  }
}

void ChestPanelView::ShowRVButton(bool shown) {
  rvButton->Object().SetActive(shown);
  keyContainer->Object().SetActive(!shown);
}
void ChestPanelView::ShowCloseButton(bool shown) {
  closeButton->Object().SetActive(shown);
  keyText->Object().SetActive(!shown);
}

// ---- chests ----

void ChestPanelView::OnChestItemViewClick(ChestItemView& item) {
  if (keys.empty() || chests.empty() || item.Opened) return;
  const PanelChest chest = Draw();
  RemoveKey();
  item.Open(chest);
  if (chest.Currency->IsConsumable) Count(chest, item);
  rewardedChests.push_back(chest);
  RefreshChestItemViews();
  if (!keys.empty() && !chests.empty()) return;
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  if (rVCount < 1 && !chests.empty() && ads && ads->IsVideoReady()) ShowRVButton(true);
  ShowCloseButton(true);
}

PanelChest ChestPanelView::Draw() {
  float total = 0;
  for (const PanelChest& chest : chests) total += chest.Weight;
  float rest = static_cast<float>(Random::Shared().Real()) * total;
  auto drawn = std::ranges::find_if(chests, [&rest](const PanelChest& chest) { return (rest -= chest.Weight) < 0; });
  if (drawn == chests.end()) --drawn;
  const PanelChest chest = *drawn;
  chests.erase(drawn);
  return chest;
}

void ChestPanelView::Count(const PanelChest& chest, ChestItemView& item) {
  constexpr int mostIcons = 50;
  const auto counter = std::ranges::find(counters, chest.Currency, &Counter::currency);
  if (counter == counters.end()) return;
  counter->amount += chest.Value;
  counter->view->amountText->SetText(std::to_string(counter->amount));
  currencyExplosion->SetSprite(chest.Currency->CollectSprite);
  currencyExplosion->Trigger(std::min(chest.Value, mostIcons), item.rewardIconImage->Get<Rect>(),
                             counter->view->iconImage->Get<Rect>());
}

// ---- no key is left ----

void ChestPanelView::OnRVButtonClick() {
  constexpr int keysForVideo = 3;
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  if (!ads) return;
  const auto answered = [this](bool watched) {
    if (!watched) return;
    ++rVCount;
    ShowRVButton(false);
    ShowCloseButton(false);
    AddKeys(keysForVideo);
  };
  ads->ShowVideo(presentation.Only(answered), "ChestRV");
}

// Shows what the other chests held.
void ChestPanelView::OnCloseButtonClick() {
  constexpr float untilClosed = 1.5f;
  presentation.Next();
  ShowRVButton(false);
  ShowCloseButton(false);
  for (const Ref<ChestItemView>& item : chestItemViews) {
    if (item->Opened || chests.empty()) continue;
    item->Open(chests.back());
    chests.pop_back();
  }
  const auto close = [this] {
    currencyExplosion->Stop();
    isOpen = false;
    Object().SetActive(false);
    OnComplete.Raise(rewardedChests);
  };
  CallAfter(this, RealSeconds(untilClosed), presentation.Only(close));
}

}  // namespace game
