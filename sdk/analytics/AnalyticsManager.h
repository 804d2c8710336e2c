#pragma once
#include <string>

#include "base/Event.h"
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
  // Unix times in milliseconds. False when the clock was set back meanwhile, so that nothing is told.
  static bool TrackLoadingTime(const std::string& step, std::int64_t start, std::int64_t end);
  static void TrackAd(const std::string& event, const std::string& placement);  // "rv_shown", "ReviveRV"
  static void TrackAdRevenue(const std::string& placement, double dollars);

  static void StartScenePerformance(const std::string& scene);  // ends that of another scene
  static void StopScenePerformance();

  // For partners that want to know it too.
  inline static base::Event<int, bool> GameFinished;       // milliseconds that it lasted, and whether it was won
  inline static base::Event<int, int> PerformanceTracked;  // frames below 30, and below 15 in a second
};

}  // namespace sdk
