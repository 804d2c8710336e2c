#pragma once
#include <string>

#include "sdk/facade/GameParameters.h"

namespace sdk {

// Turns what happens in the game into analytics events, with the counters and times that belong to them. The game
// reaches it through MorvikTevla. Main thread only.
class AnalyticsManager {
 public:
  static void TrackGameStarted(const GameStartedParameters& parameters);
  static void TrackGameFinished(const GameFinishedParameters& parameters);
  static void TrackItemTransaction(const ItemTransactionParameters& parameters);
  static void TrackFunnel(const std::string& funnel, const std::string& step, const Properties& context);
  static void TrackLaunch();
  // Unix times in milliseconds.
  static void TrackLoadingTime(const std::string& step, std::int64_t start, std::int64_t end);
  static void TrackAd(const std::string& event, const std::string& placement);  // "rv_shown", "ReviveRV"

  static void StartScenePerformance(const std::string& scene);
  static void StopScenePerformance();
};

}  // namespace sdk
