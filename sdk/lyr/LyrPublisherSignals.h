#pragma once
#include <string>

#include "sdk/ads/AdEvents.h"
#include "sdk/lyr/LyrAmbit.h"
#include "sdk/lyr/LyrAppSignalsCollector.h"

namespace sdk {

// Tells the advert network about the player and his session, so that it can choose its adverts: at the start, and with
// each request for an advert and each one that is loaded. Without consent it hears three versions, once, and nothing is
// collected until the next start. Main thread only.
class LyrPublisherSignals {
 public:
  static void Initialize(bool consent, const LyrAmbitConfiguration& partner);  // the first call counts
  static std::string GetLastCollectedSignals();                                // the JSON that the network heard last

  static void OnGameFinishedEvent(const LyrGameOutcome& game);
  static void OnTrackPerformanceMetricsEvent(const LyrPerfMetrics& metrics);
  static void OnAttributionChangedEvent(const Attribution& attribution);
  static void OnAdEvent(const AdReport& report);
  static void OnAdPromotedAppDetectedEvent(AdFormat format, const std::string& app);

  static void Close();  // for the end of the program
};

}  // namespace sdk
