#pragma once
#include <string>
#include <vector>

#include "base/Record.h"
#include "sdk/ads/AdEvents.h"
#include "sdk/analytics/Properties.h"

namespace sdk {

// One advert, as it is kept between starts. What is not known is empty or -1.
struct LyrAdData {
  std::string Id;
  std::string Placement;  // "fs" or "rv"
  std::string AdNetwork;
  double Cpm = -1;
  std::string CreativeId, ReviewCreativeId;
  bool IsShown = false;
  int IsClicked = -1;
  int Duration = -1;  // seconds
  int IsSkipped = -1;
  std::string Date;
  std::string PromotedAppId;
  static const base::Record& Fields();

  Properties ToSignals() const;
  void Update(const LyrAdData& newer);  // of the same advert
};

// One value for interstitials and one for rewarded videos.
struct LyrAdsAmount {
  double FsAmount = 0, RvAmount = 0;
  static const base::Record& Fields();
  double& Of(AdFormat format) { return format == AdFormat::Interstitial ? FsAmount : RvAmount; }
  Properties ToSignals() const { return {{"fs", FsAmount}, {"rv", RvAmount}}; }
};

// Keeps account of the adverts that the player sees, clicks and skips, and of what they earn. Lists, totals and clicks
// stay between starts.
class LyrAdsSignalsCollector {
 public:
  LyrAdsSignalsCollector();
  void Collect(const AdReport& report);
  void CollectPromotedApp(AdFormat format, const std::string& app);  // what the next advert to close was for

  void AddSignals(Properties& signals) const;

 private:
  static constexpr std::size_t capacity = 20;
  struct Latest {  // of one format
    int loadIndex = 1, clicks = 0;
    std::string requestedId, reviewCreativeId, promotedApp;
    bool isClicked = false;
    double cpm = 0;
  };
  Latest& Of(AdFormat format) { return format == AdFormat::Interstitial ? fs_ : rv_; }
  void CollectLoaded(const AdReport& report);
  void CollectClosed(const AdReport& report);
  void Keep(const LyrAdData& ad);

  std::vector<LyrAdData> session_, first_, previous_;  // first_: since the installation
  LyrAdsAmount sessionRevenue_, totalRevenue_;
  Latest fs_, rv_;
  std::string requestedId_;
  int requests_ = 0;
  bool wasSkipped_ = false;  // the latest advert to close gave no reward
};

}  // namespace sdk
