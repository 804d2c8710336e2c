#pragma once
#include "sdk/core/BackOff.h"

namespace server {

// How long to wait after so many failed connections in a row. Half of it is random, so that not all players come back
// at the same moment.
class PresenceReconnectBackoff {
 public:
  static constexpr double Max = 60;  // seconds; the first wait is one
  static double Delay(int failures) { return static_cast<double>(sdk::BackOff::PauseMs(failures, Max)) / 1000; }
};

}  // namespace server
