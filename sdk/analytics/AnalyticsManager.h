#pragma once
#include <string>

#include "base/Event.h"
#include "sdk/facade/GameParameters.h"

namespace sdk {

// Turns what happens in the game into analytics events, and keeps their counters and times. Game code uses MorvikTevla
// instead. Main thread only.
class AnalyticsManager {
 public:
  static void TrackGameStarted(const GameStartedParameters& parameters);
  static void TrackGameFinished(const GameFinishedParameters& parameters);
  static void TrackItemTransaction(const ItemTransactionParameters& parameters);
  static void TrackFunnel(const std::string& funnel, const std::string& step, const Properties& context);
  static void TrackLaunch();
  // Takes Unix times in milliseconds. Returns false, and tracks nothing, if the clock was set back in between.
  static bool TrackLoadingTime(const std::string& step, std::int64_t start, std::int64_t end);
  static void TrackAd(const std::string& event, const std::string& placement);  // "rv_shown", "ReviveRV"
  static void TrackAdRevenue(const std::string& placement, double dollars);

  static void StartScenePerformance(const std::string& scene);  // ends the measurement of another scene
  static void StopScenePerformance();

  // For the advert network, which gets the same facts.
  inline static base::Event<int, bool> GameFinished;       // milliseconds, and whether the game was won
  inline static base::Event<int, int> PerformanceTracked;  // the number of frames below 30 fps, and below 15 fps
};

}  // namespace sdk
