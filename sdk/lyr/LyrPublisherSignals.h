#pragma once
#include <memory>
#include <optional>
#include <string>

#include "sdk/lyr/LyrAmbit.h"
#include "sdk/lyr/LyrAppContextProvider.h"
#include "sdk/lyr/LyrSignalsRecords.h"

namespace sdk {

// Tells the advert network about the player and the session, so that it can choose its adverts; see
// LyrSignalsCollector. Calls before Initialize are ignored. Main thread only, unless stated otherwise.
struct LyrPublisherSignals {
  // Only the first call has an effect.
  static void Initialize(bool consent, std::shared_ptr<ILyrAppContextProvider> provider, const LyrAmbitConfig& partner);
  static void WithdrawConsent();  // the network gets no more data about the player until the next start

  static void OnGameFinishedEvent(const LyrGameOutcome& game);
  static void OnAttributionChangedEvent(const LyrAttributionData& attribution);  // thread-safe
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

  // ---- for callers outside this game ----
  static std::string GetLastCollectedSignals();  // the JSON that was sent last
};

}  // namespace sdk
