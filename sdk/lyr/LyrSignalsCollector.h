#pragma once
#include <memory>
#include <optional>
#include <string>

#include "sdk/lyr/LyrAdsSignalsCollector.h"
#include "sdk/lyr/LyrAmbitSignalsCollector.h"
#include "sdk/lyr/LyrAppSignalsCollector.h"

namespace sdk {

// Collects the data of LyrPublisherSignals. Sends them to the advert network at the start, with each request for an
// advert, and when an advert is loaded. Without consent it sends only three version numbers, once, and collects
// nothing.
class LyrSignalsCollector {
 public:
  // Only the first call has an effect.
  void Initialize(bool consent, std::shared_ptr<ILyrAppContextProvider> provider, const LyrAmbitConfig& partner);
  void WithdrawConsent();                                                            // until the next start
  const std::string& LastCollectedSignals() const { return lastCollectedSignals_; }  // JSON

  void CollectGameFinished(const LyrGameOutcome& game);
  void CollectAttribution(const LyrAttributionData& attribution);
  void CollectPerformanceMetrics(const LyrPerfMetrics& metrics);
  void CollectAdLoadRequest(LyrAdFormat format, const std::string& adId);
  void CollectAdLoaded(LyrAdFormat format, const LyrLoadedAdData& data);
  void CollectAdShown(LyrAdFormat format, const std::string& adId);
  void CollectAdShowFailed(LyrAdFormat format, const std::string& adId);
  void CollectAdRevenuePaid(LyrAdFormat format, std::optional<double> revenue);
  void CollectAdReviewCreativeIdGenerated(LyrAdFormat format, const std::string& reviewCreativeId);
  void CollectAdPromotedAppDetected(LyrAdFormat format, const std::string& app);
  void CollectAdClicked(LyrAdFormat format, const std::string& adId);
  void CollectAdHidden(LyrAdFormat format, const LyrClosedAdData& data);

 private:
  struct Collectors {
    LyrAppSignalsCollector app;
    LyrAdsSignalsCollector ads;
    LyrAmbitSignalsCollector ambit;
  };
  void SendSignals();  // without consent, only three version numbers

  bool isInitialized_ = false;
  std::shared_ptr<ILyrAppContextProvider> provider_;
  std::optional<Collectors> collectors_;  // empty without consent
  std::string lastCollectedSignals_;
};

}  // namespace sdk
