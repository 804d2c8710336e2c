#include "game/flow/InterstitialManager.h"

#include <utility>

#include "base/Log.h"
#include "game/config/Config.h"
#include "game/config/ServiceConfigs.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
using sdk::MorvikTevla;

bool InterstitialManager::IsCanShowFS() {
  return MorvikTevla::IsInterstitialAvailable() && MorvikTevla::AreInterstitialDisplayConditionsMet();
}

void InterstitialManager::ShowInterstitial(std::function<void()> onComplete, bool forceAds, const std::string& adTag) {
  if (!onComplete) onComplete = [] {};
  if (!IsCanShowFS()) return onComplete();
  if (Config<VortelAfterISAdsConfig>().IsInterstitialBreakEnabled) NotBuilt("the break before an interstitial");
  if (!Config<VTL_InterstitialFallbackConfig>().isEnabled) {
    return MorvikTevla::ShowInterstitial([onComplete](bool) { onComplete(); }, forceAds, adTag);
  }
  const auto flow = std::make_shared<Waiting>(std::move(onComplete), adTag);
  pendingComplete = flow;
  leftAppDuringAd = false;
  const Ref<InterstitialManager> self = this;
  MorvikTevla::ShowInterstitial(
      [self, flow = std::weak_ptr(flow)](bool) {
        if (self) self->Complete(flow);
      },
      forceAds, adTag);
}

// Whoever comes first ends the flow; it is held only here.
void InterstitialManager::Complete(const std::weak_ptr<Waiting>& flow) {
  if (pendingComplete && flow.lock() == pendingComplete) std::exchange(pendingComplete, nullptr)->onComplete();
}

void InterstitialManager::OnFocus(bool focused) {
  if (!pendingComplete) return;
  if (!focused) {
    leftAppDuringAd = true;
  } else if (std::exchange(leftAppDuringAd, false)) {
    StartRoutine(GiveUpOn(pendingComplete));
  }
}

Routine InterstitialManager::GiveUpOn(std::weak_ptr<Waiting> flow) {
  co_await RealSeconds(Config<VTL_InterstitialFallbackConfig>().resumeTimeout);
  if (!pendingComplete || flow.lock() != pendingComplete) co_return;
  MorvikTevla::TrackCustomEventWithContext("InterstitialFallbackFired", {{"ad_tag", pendingComplete->adTag}});
  Complete(flow);
}

}  // namespace game
