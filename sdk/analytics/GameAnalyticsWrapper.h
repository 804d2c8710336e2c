#pragma once
#include <string>

#include "sdk/analytics/Properties.h"

namespace sdk {

// Sends design events to the game-analytics service. Events from before its start are sent when it has started. Main
// thread only.
struct GameAnalyticsWrapper {
  // Does nothing if `name` is empty.
  static void TrackDesignEvent(const std::string& name, const Properties& values = {});
};

}  // namespace sdk
