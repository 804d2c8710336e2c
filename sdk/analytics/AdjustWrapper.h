#pragma once
#include <string>

#include "sdk/analytics/Properties.h"

namespace sdk {

// Sends events to the attribution service. Those that come before it has started are sent then. Main thread only.
struct AdjustWrapper {
  static void TrackEvent(const std::string& token, const Properties& values = {});  // nothing without a token
  static void TrackAudioAdRevenue(double amount);  // for a network of audio adverts: what one has earned, in dollars
};

}  // namespace sdk
