#pragma once
#include <string>

#include "sdk/analytics/Properties.h"

namespace sdk {

// Sends events to the attribution service, unless the player has disabled sharing usage data. Events from before the
// start of the SDK are sent when it has started. Main thread only.
struct AdjustWrapper {
  static void TrackEvent(const std::string& token, const Properties& values = {});  // does nothing if `token` is empty
  static void TrackAudioAdRevenue(double amount);  // for audio adverts: the earnings of one advert, in dollars
};

}  // namespace sdk
