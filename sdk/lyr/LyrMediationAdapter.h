/*
 * Fits a pair of format adapters to the AdProvider interface. Load, IsLoaded, Info and Show choose
 * an adapter through Of and hand the call on, so this class keeps no advert state of its own.
 */
#pragma once
#include <memory>

#include "sdk/ads/AdMediation.h"
#include "sdk/ads/AdProvider.h"
#include "sdk/lyr/LyrAdAdapter.h"

namespace sdk {

// Serves the game with adverts of our own network only. It has no banners.
class LyrMediationAdapter : public AdProvider {
 public:
  LyrMediationAdapter();
  ~LyrMediationAdapter() override;

  MediationType GetMediationType() const { return MediationType::Lyr; }
  LyrAdAdapter& GetInterstitialAdapter() const { return *interstitialAdapter_; }
  LyrAdAdapter& GetRewardedVideoAdapter() const { return *rewardedVideoAdapter_; }

  void Initialize(bool consent) override;
  void Load(AdFormat format) override { Of(format).LoadAd(); }
  bool IsLoaded(AdFormat format) const override { return Of(format).IsLoaded(); }
  MorvikAdInfo Info(AdFormat format) const override { return Of(format).GetInfo(); }
  bool Show(AdFormat format, const std::string& placement, std::function<void(bool done)> closed) override;
  bool ShowBanner() override { return false; }
  void HideBanner() override {}

 private:
  // Every format except Interstitial gets the rewarded video adapter, so pass only these two
  // formats.
  LyrAdAdapter& Of(AdFormat format) const {
    return format == AdFormat::Interstitial ? *interstitialAdapter_ : *rewardedVideoAdapter_;
  }
  // Set in the constructor and never null or replaced, which lets Of dereference them unchecked.
  const std::shared_ptr<LyrAdAdapter> interstitialAdapter_, rewardedVideoAdapter_;
};

}  // namespace sdk
