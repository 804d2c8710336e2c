#pragma once
#include <memory>

#include "sdk/lyr/LyrAppContextProvider.h"
#include "sdk/lyr/LyrSignalsRecords.h"

namespace sdk {

struct LyrAdsIndex {  // Fs: interstitials, Rv: rewarded videos
  int FsIndex = 1, RvIndex = 1;
};
struct LyrImpressionIds {  // of the latest requests
  std::string FsId, RvId, CurrentAdId;
};

// Records the loaded adverts, which of them the player saw, clicked or skipped, and their earnings. Lists, totals and
// clicks survive a restart.
class LyrAdsSignalsCollector {
 public:
  explicit LyrAdsSignalsCollector(std::shared_ptr<ILyrAppContextProvider> provider);

  void CollectAdLoadRequestSignals(LyrAdFormat format, const std::string& adId);
  void CollectAdLoadedSignals(LyrAdFormat format, const LyrLoadedAdData& data);
  void CollectAdShownSignals(LyrAdFormat format);
  void CollectAdClickedSignals(LyrAdFormat format);
  // Sets the earnings of all adverts of this format that close from now on, until the next call with an amount.
  void CollectAdRevenueSignals(LyrAdFormat format, std::optional<double> revenue);
  void CollectAdReviewCreativeIdSignals(LyrAdFormat format, const std::string& reviewCreativeId);
  void CollectAdPromotedAppSignals(LyrAdFormat format,
                                   const std::string& app);  // belongs to the advert that closes next
  void CollectAdClosedSignals(LyrAdFormat format, const LyrClosedAdData& data);

  int LoadRequestCount() const { return loadRequestCount_; }  // in this session, like the index and the ids below
  LyrAdsIndex AdLoadedIndex() const { return {fs_.loadIndex, rv_.loadIndex}; }
  const LyrImpressionIds& AdImpressionIds() const { return impressionIds_; }
  std::vector<Properties> FirstSessionsAds() const;  // the first adverts since the installation
  std::vector<Properties> ActiveSessionAds() const;
  const std::vector<Properties>& PreviousSessionAds() const { return previous_; }
  std::optional<int> InterstitialCountSinceInstall() const;
  std::optional<int> RewardedVideoCountSinceInstall() const;
  int InterstitialClickCountSinceInstall() const { return fs_.clicks; }
  int RewardedVideoClickCountSinceInstall() const { return rv_.clicks; }
  // True if the last closed advert gave no reward. Interstitials never give one.
  bool HasSkippedRv() const { return isSkipped_; }
  Properties AdsClick() const;  // whether the latest advert of each format was clicked
  Properties AdsSessionRevenue() const { return sessionRevenue_.ToDictionary(); }
  Properties AdsRevenueSinceInstall() const { return totalRevenue_.ToDictionary(); }

 private:
  struct Latest {
    int loadIndex = 1, clicks = 0;
    bool isClicked = false;
    double cpm = 0;
    std::string reviewCreativeId, promotedApp;
  };
  Latest& Of(LyrAdFormat format) { return format == LyrAdFormat::Interstitial ? fs_ : rv_; }
  void Merge(const LyrAdData& ad);

  const std::shared_ptr<ILyrAppContextProvider> provider_;
  std::vector<LyrAdData> session_, first_;
  std::vector<Properties> previous_;
  LyrAdsAmount sessionRevenue_, totalRevenue_;
  LyrImpressionIds impressionIds_;
  Latest fs_, rv_;
  int loadRequestCount_ = 0;
  bool isSkipped_ = false;
};

}  // namespace sdk
