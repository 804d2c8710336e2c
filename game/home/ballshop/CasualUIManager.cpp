#include "game/home/ballshop/CasualUIManager.h"

#include <algorithm>

#include "base/Random.h"
#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/Collections.h"
#include "game/common/helpers/Expected.h"
#include "game/home/ballshop/Skin.h"
#include "game/home/ballshop/SkinButtonHolder.h"
#include "game/home/ballshop/SkinManager.h"
#include "game/home/ballshop/SkinParent.h"
#include "game/home/ballshop/SkinShopView.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/parts/widgets/ResourceCounter.h"
#include "game/run/ball/mc.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/hud/CollectedCoins.h"
#include "game/run/hud/UI.h"
#include "game/run/navbarandclouds/NavBarManager.h"
#include "game/save/CurrencyManager.h"

namespace game {
static constexpr float fadeSeconds = 0.18f;

// ---- opening and closing ----

bool CasualUIManager::AwaitsFirstVisit() const {
  const bool hasEnough = CurrencyManager::GetCurrency() >= firstPrice;
  return Config<KWZCasualUIConfig>().SkinShop && !WasSkinShopVisited() && hasEnough;
}

bool CasualUIManager::IsOpen() const {
  const Ref<SkinShopView> shop = SkinShopView::Instance();
  return shop && shop->IsOpen();
}

void CasualUIManager::OpenSkinShop(ETrackingEventActionFrom from) {
  if (!ScenePopupBindings::Knows(*this, popup)) {
    if (!view) view = SkinShopView::Instance();
    if (view && !view->IsOpen()) ShowSkinShop(*view, from);
    return;
  }
  const auto opened = [this, from](SkinShopView& shop) { ShowSkinShop(shop, from); };
  ScenePopupBindings::Show<SkinShopView>(*this, popup, opened, [this](PopupCompletion) { ReleaseSkinShop(); });
}

void CasualUIManager::ShowSkinShop(SkinShopView& shop, ETrackingEventActionFrom from) {
  const Ref<NavBarManager> bar = NavBarManager::Instance();
  if (!bar || !bar->isInTransition()) Graphics::Dissolve(fadeSeconds);
  const Ref<mc> ball = mc::Instance();
  popupStateCaptured_ = true;
  inputWasActive_ = ball && ball->isActive;
  playWasActive_ = playObject && playObject->IsActive();
  previewWasActive_ = skinPreviewObject && skinPreviewObject->IsActive();
  LastActionFrom = from;
  if (playObject) playObject->SetActive(false);
  if (skinPreviewObject) skinPreviewObject->SetActive(true);
  if (ball) ball->isActive = false;
  if (const Ref<SkinManager> skins = Expected<SkinManager>()) skins->OnSkinShopStatusChanged(true);
  if (const Ref<UI> ui = Expected<UI>()) ui->TryCloseBlockingOverlay();
  shop.Open();
  if (!WasSkinShopVisited()) SetWasSkinShopVisited(true);
  if (bar) {
    bar->SetFocusOn(NavBarButtonType::Skins);
    bar->HideNavBar();
  }
  OnSkinShopStatusChanged.Raise(true);
  ActivateSkinShopBuyButton(shop.CurrentTabIndex());
}

void CasualUIManager::CloseSkinShopDiscret() {
  setNavBarFocus_ = false;
  CloseSkinShop();
}

void CasualUIManager::CloseSkinShop() {
  if (view && view->IsOpen()) {
    Graphics::Dissolve(fadeSeconds);
    if (const Ref<SkinManager> skins = Expected<SkinManager>()) skins->OnSkinShopStatusChanged(false);
    const Ref<NavBarManager> bar = NavBarManager::Instance();
    if (bar) bar->ShowNavBar();
    const bool playHasFocus = setNavBarFocus_ && !Config<KWZCasualUIConfig>().IsSagaMapMainMenu;
    if (bar && playHasFocus) bar->SetFocusOn(NavBarButtonType::Play);
    if (bar && !playHasFocus) bar->SetAllButtonUnfocus();
    if (const Ref<SceneLoader> scenes = Expected<SceneLoader>()) scenes->shouldAutoOpenShop = false;
    if (!ScenePopupBindings::Knows(*this, popup)) {
      StopCoins();
      view->Close();
      ShowRunAgain();
    }
  }
  setNavBarFocus_ = true;
  ScenePopupBindings::Hide(*this, popup);
}

// Restores the state before the shop was opened.
void CasualUIManager::ShowRunAgain() {
  if (!std::exchange(popupStateCaptured_, false)) return;
  if (playObject) playObject->SetActive(playWasActive_);
  if (skinPreviewObject) skinPreviewObject->SetActive(previewWasActive_);
  if (const Ref<mc> ball = Expected<mc>()) ball->isActive = inputWasActive_;
  if (const Ref<SkinDatabase> skins = Expected<SkinDatabase>()) skins->MarkAllSeen();
  OnSkinShopStatusChanged.Raise(false);
}

void CasualUIManager::StopCoins() {
  if (skinShopCoinFly) skinShopCoinFly->StopAll();
  if (const Ref<ResourceCounter> purse = std::exchange(countingPurse_, nullptr)) purse->SetEnabled(true);
}

// Stops a running lottery, whose result is stored already.
void CasualUIManager::ReleaseSkinShop() {
  StopRoutines();
  nextLotteries_ = {};
  skinShopCoinCounterLockedSequence_.Stop();
  StopCoins();
  if (lotteryRuns_) SetLotteryRunning(false);
  ShowRunAgain();
  if (const Ref<SkinManager> skins = Expected<SkinManager>()) skins->ReleaseShopUI();
}

void CasualUIManager::CoinCollectAnimation(int quantity) {
  if (const Ref<CollectedCoins> coins = Expected<CollectedCoins>()) coins->CoinCollectAnimation(quantity);
}

// ---- parts of the shop ----

std::vector<Ref<SkinParent>> CasualUIManager::GetSkinParents() const {
  return view ? view->skinParents() : std::vector<Ref<SkinParent>>();
}
int CasualUIManager::CurrentSkinShopPageIndex() const { return view ? view->CurrentTabIndex() : 0; }
ESkinType CasualUIManager::GetSkinTypeBySkinPageIndex(int page) {
  return SkinShopView::GetSkinTypeBySkinPageIndex(page);
}

Ref<SkinButtonHolder> CasualUIManager::GetSkinBuyButtonByType(ESkinType type) const {
  if (!view) return nullptr;
  const auto& holders = view->skinButtonHolders();
  const auto found = std::ranges::find_if(holders, [type](const auto& holder) { return holder->m_SkinType == type; });
  return found == holders.end() ? nullptr : *found;
}

void CasualUIManager::ActivateSkinShopAllBuyButtons(bool shown) {
  if (!view) return;
  for (const Ref<SkinButtonHolder>& holder : view->skinButtonHolders()) holder->ActivateBuyButtons(shown);
}

void CasualUIManager::ActivateSkinShopBuyButton(int page) {
  if (!lotteryRuns_) OpenBuyButtons(GetSkinTypeBySkinPageIndex(page));
}

void CasualUIManager::OpenBuyButtons(ESkinType type) {
  ActivateSkinShopAllBuyButtons(false);
  if (const Ref<SkinButtonHolder> holder = UsefulBuyButtons(type)) holder->OpenSkinButtons();
}

void CasualUIManager::OpenMissingBuyButtons() {
  if (lotteryRuns_) return;
  const ESkinType type = GetSkinTypeBySkinPageIndex(CurrentSkinShopPageIndex());
  if (const Ref<SkinButtonHolder> holder = UsefulBuyButtons(type)) holder->OpenMissingButtons();
}

Ref<SkinButtonHolder> CasualUIManager::UsefulBuyButtons(ESkinType type) const {
  const Ref<SkinManager> skins = SkinManager::Instance();
  return skins && !skins->HasUnlockAllSkinsOfType(type) ? GetSkinBuyButtonByType(type) : nullptr;
}

void CasualUIManager::ReActivateSkinShopCurrentButton(ESkinType type) {
  if (lotteryRuns_) SetLotteryRunning(false);
  if (lotteryRuns_) return;  // a subscriber has started another lottery
  if (nextLotteries_.empty()) return OpenBuyButtons(type);
  const auto next = nextLotteries_.front();
  nextLotteries_.pop();
  next();
}

void CasualUIManager::UpdateBuyButtonTimer(double remaining) {
  if (const Ref<SkinButtonHolder> videos = GetSkinBuyButtonByType(ESkinType::RV)) videos->UpdateRVTimer(remaining);
}
void CasualUIManager::RefreshSkinShopCurrentTabNotification() {
  if (view) view->RefreshCurrentTabNotification();
}
void CasualUIManager::RefreshSkinShopCoinCounterText() {
  if (view) view->RefreshCurrencyText();
}

void CasualUIManager::LaunchSkinShopCoinCounterLockedAnimation() {
  if (!view || !view->coinCounter) return;
  skinShopCoinCounterLockedSequence_.Finish();
  skinShopCoinCounterLockedSequence_ =
      view->coinCounter->ScaleTo(1.2f, 0.1f).BackAndForth(2).InRealTime().Play(view->coinCounter);
}

void CasualUIManager::LaunchSkinShopCoinCounterRewardAnimation(Ref<Transform> origin, int gained) {
  const RewardAnimationData& usual = rewardAnimationData;
  const Ref<Transform> from = origin ? origin : usual.originPosition;
  const Ref<Transform> target = usual.destinationPosition ? usual.destinationPosition : view ? view->coinIcon : nullptr;
  if (!skinShopCoinFly || !from || !target) return RefreshSkinShopCoinCounterText();
  Ref<ResourceCounter> purse = target->FindAbove<ResourceCounter>();
  if (!purse) purse = First<ResourceCoin>();
  if (!purse || gained <= 0) {
    skinShopCoinFly->Play(from, target, usual.m_Quantity);
    return RefreshSkinShopCoinCounterText();
  }
  countingPurse_ = purse;
  purse->SetEnabled(false);  // the landing coins change the counter
  const auto wholeOnes = [](double coins) { return static_cast<int>(coins); };
  skinShopCoinFly->Play(from, target, usual.m_Quantity,
                        {.onParticleHit = CountInto(purse->text, gained, wholeOnes), .onComplete = [purse] {
                           if (purse) purse->SetEnabled(true);
                         }});
}

// ---- the lottery ----

void CasualUIManager::SetLotteryRunning(bool running) {
  lotteryRuns_ = running;
  if (view && view->stopClickPanelObject) view->stopClickPanelObject->SetActive(running);
  OnSkinShopLotteryStatusChanged.Raise(running);
}

void CasualUIManager::StartSkinShopLottery(ESkinType type) {
  const Ref<SkinManager> skins = SkinManager::Instance();
  const std::vector<Ref<Skin>> locked = skins ? skins->GetLockedSkinByType(type) : std::vector<Ref<Skin>>();
  if (locked.empty()) return;
  const Ref<Skin> winner = GetRandom(locked);
  winner->KeepPrize();  // stored in the same frame as the payment
  const auto show = [this, type, locked, winner] {
    if (view) view->ShowPageOf(type);  // the player may have changed the page during the video
    ActivateSkinShopAllBuyButtons(false);
    SetLotteryRunning(true);
    if (!winner) return;  // a subscriber has closed the shop
    if (locked.size() == 1) return OnSkinShopLotteryEnd(*winner);
    StartRoutine(RunLottery(locked, winner));
  };
  if (!lotteryRuns_) return show();
  nextLotteries_.push(show);
}

Routine CasualUIManager::RunLottery(std::vector<Ref<Skin>> locked, Ref<Skin> winner) {
  Random& random = Random::OfDecoration();
  const int flashes = random.Between(21, 27);
  if (const Ref<SkinParent> page = winner->FindAbove<SkinParent>()) {
    const std::vector<Ref<Skin>> seen = page->LockedInViewWith(*winner);
    if (seen.size() > 1) locked = seen;  // only visible balls are lit
    page->ScrollTo(*winner);
  }
  std::vector<Ref<Skin>> lights = {winner};  // from the last light to the first, without repetitions
  while (std::ssize(lights) < flashes) {
    std::vector<Ref<Skin>> others = locked;
    std::erase(others, lights.back());
    lights.push_back(GetRandom(others, random));
  }
  Ref<Skin> lit;
  for (int flash = 1; flash <= flashes; ++flash) {
    constexpr float slowest = 0.3f;
    if (flash > 1) co_await Seconds(static_cast<float>(flash - 1) / static_cast<float>(flashes) * slowest);
    if (lit) lit->ChangeLotteryActivation(false);
    lit = lights[static_cast<std::size_t>(flashes - flash)];
    lit->ChangeLotteryActivation(true);
    HapticController::Play(HapticPreset::Light, HapticPreset::Selection);
    SagaMapSoundManager::Play(SagaMapSoundEffectType::Select);
  }
  OnSkinShopLotteryEnd(*winner);
}

void CasualUIManager::OnSkinShopLotteryEnd(Skin& winner) {
  HapticController::Play(HapticPreset::Medium, HapticPreset::Selection);
  if (winner.CurrentSkinData->m_SkinType == ESkinType::RV) return winner.IncreaseRVValue();
  winner.LaunchUnlockSkinAnimation();
}

}  // namespace game
