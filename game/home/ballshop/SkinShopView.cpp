#include "game/home/ballshop/SkinShopView.h"

#include <algorithm>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/TweenAnimation.h"
#include "game/home/ballshop/CasualUIManager.h"
#include "game/home/ballshop/SkinButtonHolder.h"
#include "game/home/ballshop/SkinParent.h"
#include "game/home/ballshop/SkinShopTabNotificationWidget.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/flow/SceneLoader.h"
#include "game/save/CurrencyManager.h"
#include "sdk/ads/MorvikAds.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

void SkinShopView::OnCreated() {
  if (Instance() != Ref<SkinShopView>(this)) return;  // another instance exists
  for (std::size_t i = 0; i < tabButtons.size(); ++i) {
    tabButtons[i]->Clicked.Add(this, [this, i] { OpenTab(static_cast<int>(i)); });
  }
  if (closeButton) closeButton->Clicked.Add(this, &SkinShopView::Leave);
  if (rootObject && firstOpening_) Close();
  CurrencyManager::CurrencyChanged.Add(this, [this](int) { RefreshCurrencyText(); });
  sdk::MorvikTevla::SubscribeOnRewardedVideoLoaded(this, [this](bool isLoaded) {
    const Ref<CasualUIManager> shop = CasualUIManager::Instance();
    if (isLoaded && shop && IsOpen()) shop->OpenMissingBuyButtons();
  });
}

void SkinShopView::Leave() {
  const Ref<CasualUIManager> shop = CasualUIManager::Instance();
  if (shop && shop->IsLotteryRunning()) return;             // the back key must not hide a paid result
  if (sdk::MorvikAds::RewardedVideo::IsUnderWay()) return;  // the video would cover the next screen
  if (const auto scenes = Expected<SceneLoader>(); scenes && scenes->LeaveScreenForHome()) return;
  if (shop) shop->CloseSkinShop();
}

const std::vector<Ref<SkinParent>>& SkinShopView::skinParents() {
  if (parents_.empty()) parents_ = Object().FindAllBelow<SkinParent>();
  return parents_;
}
const std::vector<Ref<SkinButtonHolder>>& SkinShopView::skinButtonHolders() {
  if (holders_.empty()) holders_ = Object().FindAllBelow<SkinButtonHolder>();
  return holders_;
}

ESkinType SkinShopView::GetSkinTypeBySkinPageIndex(int page) {
  constexpr ESkinType pages[] = {ESkinType::CURRENCY, ESkinType::CURRENCY_NEW, ESkinType::RV, ESkinType::ACHIEVEMENT,
                                 ESkinType::TROPHYROAD};
  return page >= 0 && page < static_cast<int>(std::size(pages)) ? pages[page] : ESkinType::CURRENCY;
}

bool SkinShopView::IsOpen() const { return rootObject && rootObject->IsActiveInScene(); }

void SkinShopView::RefreshCurrencyText() {
  if (currencyTMTText) currencyTMTText->SetText(std::to_string(CurrencyManager::GetCurrency()));
}

void SkinShopView::Open() {
  const bool isFirst = std::exchange(firstOpening_, false);
  rootObject->SetActive(true);
  if (backgroundClose) backgroundClose->SetActive(true);
  const Ref<TweenAnimation> entrance = rootObject->Get<TweenAnimation>();
  if (isFirst && entrance) entrance->DORestart();
  if (coinCounter) coinCounter->SetScale(1);  // the shop may have been closed while the counter pulsed
  RefreshCurrencyText();
  for (const Ref<SkinParent>& page : skinParents()) {  // hides tabs of pages without balls
    for (std::size_t tab = 0; tab < tabButtons.size(); ++tab) {
      const bool isIts = GetSkinTypeBySkinPageIndex(static_cast<int>(tab)) == page->m_SkinType;
      if (isIts) tabButtons[tab]->Object().SetActive(!page->Skins().empty());
    }
  }
  SetActiveTab(currentTabIndex_);
  SetActivePage(currentTabIndex_);
}

void SkinShopView::Close() {
  for (const Ref<GameObject>& page : pageObjects) page->SetActive(false);
  rootObject->SetActive(false);
  if (backgroundClose) backgroundClose->SetActive(false);
}

void SkinShopView::OpenTab(int index) {
  SetActiveTab(index);
  SetActivePage(index);
}

void SkinShopView::ShowPageOf(ESkinType type) {
  for (int page = 0; page < static_cast<int>(pageObjects.size()); ++page) {
    if (page != currentTabIndex_ && GetSkinTypeBySkinPageIndex(page) == type) return OpenTab(page);
  }
}

void SkinShopView::SetActiveTab(int index) {
  if (index < 0 || index >= static_cast<int>(tabCursors.size())) return;
  for (int tab = 0; tab < static_cast<int>(tabCursors.size()); ++tab) {
    tabCursors[static_cast<std::size_t>(tab)]->SetActive(tab == index);
  }
}

void SkinShopView::SetActivePage(int index) {
  if (index < 0 || index >= static_cast<int>(pageObjects.size())) return;
  pageObjects[static_cast<std::size_t>(currentTabIndex_)]->SetActive(false);
  pageObjects[static_cast<std::size_t>(index)]->SetActive(true);
  currentTabIndex_ = index;
  for (int tab = 0; tab < static_cast<int>(tabNotifications.size()); ++tab) RefreshNotification(tab);
  if (const Ref<CasualUIManager> shop = Expected<CasualUIManager>()) shop->ActivateSkinShopBuyButton(index);
  VortelAnalyticsManager::Track("NewSkinShop", {{"NewSkinShopTabID", index}});
}

void SkinShopView::RefreshNotification(int tab) {
  if (tab >= std::ssize(tabNotifications)) return;
  if (const auto& badge = tabNotifications[static_cast<std::size_t>(tab)]) badge->RefreshNotification();
}

}  // namespace game
