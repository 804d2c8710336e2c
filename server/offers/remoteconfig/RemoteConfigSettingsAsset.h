#pragma once
#include "base/Record.h"

namespace server {

struct RemoteConfigSettingsAsset {
  bool enabled = false;
  bool autoRefreshOnAuth = true;  // refreshes after each sign-in, and when the network returns after a failed refresh
  bool refreshOnServerSignal = true;
  // serverSignalMaxDelaySeconds and serverSignalMinIntervalSeconds are limited to one hour.
  float serverSignalMaxDelaySeconds = 60;  // the upper limit of a random delay that spreads the requests of all players
  float serverSignalMinIntervalSeconds = 60;  // after a refresh, a signal waits until this time has passed
  int maxRefreshRetries = 2;
  int refreshRetryBaseDelayMs = 500;
  int refreshRetryMaxDelayMs = 2000;
  static const base::Record& Fields();
};

}  // namespace server
