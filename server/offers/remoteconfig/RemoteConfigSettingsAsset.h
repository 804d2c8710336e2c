#pragma once
#include "base/Record.h"

namespace server {

struct RemoteConfigSettingsAsset {
  bool enabled = false;
  bool autoRefreshOnAuth = true;  // after each sign-in, and when the network is back after a failed refresh
  bool refreshOnServerSignal = true;
  // Both an hour at the most.
  float serverSignalMaxDelaySeconds = 60;     // a random part of it, so that not everybody asks at once
  float serverSignalMinIntervalSeconds = 60;  // since the last refresh
  int maxRefreshRetries = 2;
  int refreshRetryBaseDelayMs = 500;
  int refreshRetryMaxDelayMs = 2000;
  static const base::Record& Fields();
};

}  // namespace server
