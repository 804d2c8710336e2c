#pragma once
#include "sdk/core/BackOff.h"

namespace server {

// How long to wait after so many failed connections in a row. Half of it is random, so that not all players come back
// at the same moment.
class PresenceReconnectBackoff {
 public:
  static constexpr double First = 1, Max = 60;  // seconds
  static double Delay(int failures) {
    return First * static_cast<double>(sdk::BackOff::PauseMs(failures, Max / First)) / 1000;
  }
};

}  // namespace server
