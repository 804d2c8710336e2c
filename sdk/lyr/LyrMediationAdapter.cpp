/*
 * Creates, prepares and disposes of the two format adapters, and passes setup on to LyrWrapper in
 * Standalone mode.
 */
#include "sdk/lyr/LyrMediationAdapter.h"

#include <utility>

#include "sdk/lyr/LyrWrapper.h"

namespace sdk {

LyrMediationAdapter::LyrMediationAdapter()
    : interstitialAdapter_(std::make_shared<LyrInterstitialAdapter>(*this)),
      rewardedVideoAdapter_(std::make_shared<LyrRewardedVideoAdapter>(*this)) {
  interstitialAdapter_->CreateAd();
  rewardedVideoAdapter_->CreateAd();
}
// The adapters are shared and may outlive this object, so they are disposed of explicitly.
LyrMediationAdapter::~LyrMediationAdapter() {
  interstitialAdapter_->Dispose();
  rewardedVideoAdapter_->Dispose();
}

void LyrMediationAdapter::Initialize(bool consent) { LyrWrapper::Setup(LyrSetupMode::Standalone, consent); }
// The placement is ignored.
bool LyrMediationAdapter::Show(AdFormat format, const std::string&, std::function<void(bool)> closed) {
  return Of(format).ShowAd(std::move(closed));
}

}  // namespace sdk
