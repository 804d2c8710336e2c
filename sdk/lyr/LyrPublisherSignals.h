#pragma once
#include <memory>
#include <optional>
#include <string>

#include "sdk/lyr/LyrAmbit.h"
#include "sdk/lyr/LyrAppContextProvider.h"
#include "sdk/lyr/LyrSignalsRecords.h"

namespace sdk {

// Tells the advert network about the player and his session, so that it can choose its adverts; see
// LyrSignalsCollector. Whatever is told before Initialize is ignored. Main thread only, unless it says otherwise.
struct LyrPublisherSignals {
  // The first call counts.
  static void Initialize(bool consent, std::shared_ptr<ILyrAppContextProvider> provider, const LyrAmbitConfig& partner);
  static void WithdrawConsent();                 // until the next start the network hears nothing about him
  static std::string GetLastCollectedSignals();  // the JSON that the network heard last

  static void OnGameFinishedEvent(const LyrGameOutcome& game);
  static void OnAttributionChangedEvent(const LyrAttributionData& attribution);  // from any thread
  static void OnTrackPerformanceMetricsEvent(const LyrPerfMetrics& metrics);
  static void OnAdLoadRequestEvent(LyrAdFormat format, const std::string& adId);
  static void OnAdLoadedEvent(LyrAdFormat format, const LyrLoadedAdData& data);
  static void OnAdShowEvent(LyrAdFormat format, const std::string& adId);
  static void OnAdShowFailedEvent(LyrAdFormat format, const std::string& adId);
  static void OnAdRevenuePaidEvent(LyrAdFormat format, const std::string& adId, std::optional<double> revenue);
  static void OnAdReviewCreativeIdGeneratedEvent(LyrAdFormat format, const std::string& adId,
                                                 const std::string& reviewCreativeId);
  static void OnAdPromotedAppDetectedEvent(LyrAdFormat format, const std::string& adId, const std::string& app);
  static void OnAdClickedEvent(LyrAdFormat format, const std::string& adId);
  static void OnAdHiddenEvent(LyrAdFormat format, const LyrClosedAdData& data);

  static void Close();  // for the end of the program
};

}  // namespace sdk
