#pragma once
#include <memory>
#include <optional>
#include <string>

#include "sdk/lyr/LyrAdsSignalsCollector.h"
#include "sdk/lyr/LyrAmbitSignalsCollector.h"
#include "sdk/lyr/LyrAppSignalsCollector.h"

namespace sdk {

// Collects what LyrPublisherSignals hears, and sends it to the advert network at the start, and with each request for
// an advert and each one that is loaded. Without consent it sends three versions, once, and collects nothing.
class LyrSignalsCollector {
 public:
  // The first call counts.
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
  void SendSignals();  // three versions without consent

  bool isInitialized_ = false;
  std::shared_ptr<ILyrAppContextProvider> provider_;
  std::optional<Collectors> collectors_;  // only with consent
  std::string lastCollectedSignals_;
};

}  // namespace sdk
