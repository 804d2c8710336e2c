#pragma once
#include <string>

#include "sdk/analytics/Properties.h"

namespace sdk {

// Sends design events to the game-analytics service. Those that come before it has started are sent then. Main thread
// only.
struct GameAnalyticsWrapper {
  static void TrackDesignEvent(const std::string& name, const Properties& values = {});  // nothing without a name
};

}  // namespace sdk
