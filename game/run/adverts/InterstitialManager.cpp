#include "game/run/adverts/InterstitialManager.h"

#include <utility>

#include "base/Text.h"
#include "engine/platform/ForegroundSeconds.h"
#include "engine/tween/Tween.h"
#include "game/common/config/Config.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/parts/analytics/Analytics.h"
#include "game/parts/islandcommands/GSUIEventHandler.h"
#include "game/run/adverts/UIPanelInsterstitialBreakController.h"
#include "game/run/tower/Base.h"
#include "game/save/CurrencyManager.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
using sdk::MorvikTevla;

static constexpr const char* breakPanel = "PanelInterstitialBreak";

bool MorvikAdsWrapper::IsInterstitialValid() { return MorvikTevla::AreInterstitialDisplayConditionsMet(); }

bool InterstitialManager::IsCanShowFS() {
  return MorvikTevla::IsInterstitialAvailable() && MorvikAdsWrapper::IsInterstitialValid();
}
bool InterstitialManager::IsInterstitialBreakActive() {
  return Config<VortelAfterISAdsConfig>().IsInterstitialBreakEnabled;
}

void InterstitialManager::ShowInterstitial(std::function<void()> onComplete, bool forceAds, const std::string& adTag) {
  if (!onComplete) onComplete = [] {};
  // True while the break before another advert is running.
  const bool isUnderWay = First<UIPanelInsterstitialBreakController>() != nullptr;
  if (isUnderWay || !IsCanShowFS()) return onComplete();
  if (!IsInterstitialBreakActive() || !events || !GSUIEventHandler::HasPanel(breakPanel)) {
    return ShowInterstitialInternal(std::move(onComplete), forceAds, adTag);
  }
  const Ref<InterstitialManager> self = this;
  UIPanelInsterstitialBreakController::OnInterstitialBreakEnd.Add(this, [=, this] {
    const auto reward = [=] { CallAfter(self, ForegroundSeconds(0.6), [=] { self->GiveBreakReward(onComplete); }); };
    ShowInterstitialInternal(reward, forceAds, adTag);
  });
  events->TriggerEvent("UI", "OPEN", breakPanel);
}

void InterstitialManager::CurrencyTransactionEvent(int amount, sdk::ItemType currencyType,
                                                   TransactionPlacementID placement, const std::string& subPlacement,
                                                   MoneyTransactionType type) {
  Analytics::ItemTransactionEvent({.currencyType = currencyType,
                                   .amount = static_cast<double>(amount),
                                   .playLevel = Base::currentLevel(),
                                   .balance = static_cast<double>(CurrencyManager::GetCurrency()),
                                   .placement = placement,
                                   .subPlacement = subPlacement,
                                   .type = type});
}

void InterstitialManager::GiveBreakReward(const std::function<void()>& onComplete) {
  CurrencyManager::AddCurrency(BreakReward);
  CurrencyTransactionEvent(BreakReward, sdk::ItemType::soft_currency, TransactionPlacementID::IAP_UPCELL_POPUP, "",
                           MoneyTransactionType::GAMEPLAY);
  UIPanelInsterstitialBreakController::OnRewardParticleComplete.Add(this, [this, onComplete] {
    events->TriggerEvent("UI", "CLOSE", breakPanel);
    onComplete();
  });
  events->TriggerEvent("UI", "SET_DATA_TO", Format("PanelInterstitialBreak|REWARD|{}", BreakReward));
}

void InterstitialManager::ShowInterstitialInternal(std::function<void()> onComplete, bool forceAds,
                                                   const std::string& adTag) {
  if (!Config<VTL_InterstitialFallbackConfig>().isEnabled) {
    return MorvikTevla::ShowInterstitial([onComplete](bool) { onComplete(); }, forceAds, adTag);
  }
  const auto flow = std::make_shared<Waiting>(std::move(onComplete), adTag);
  pendingComplete_ = flow;
  leftAppDuringAd_ = false;
  const Ref<InterstitialManager> self = this;
  MorvikTevla::ShowInterstitial(
      [self, flow](bool) {
        if (self) self->Complete(flow);
      },
      forceAds, adTag);
}

// Ends the request. Called by the SDK and by the timeout; only the first call has an effect.
void InterstitialManager::Complete(const std::shared_ptr<Waiting>& flow) {
  if (pendingComplete_ == flow) pendingComplete_ = nullptr;
  if (const auto onComplete = std::exchange(flow->onComplete, nullptr)) onComplete();
}

void InterstitialManager::OnFocus(bool focused) {
  if (!pendingComplete_) return;
  if (!focused) {
    leftAppDuringAd_ = true;
  } else if (std::exchange(leftAppDuringAd_, false)) {
    const double seconds = Config<VTL_InterstitialFallbackConfig>().resumeTimeout;
    CallAfter(this, ForegroundSeconds(seconds), [this, flow = pendingComplete_] { GiveUpOn(flow); });
  }
}

void InterstitialManager::GiveUpOn(const std::shared_ptr<Waiting>& flow) {
  if (flow != pendingComplete_) return;
  MorvikTevla::TrackCustomEventWithContext("InterstitialFallbackFired", {{"ad_tag", flow->adTag}});
  Complete(flow);
}

}  // namespace game
