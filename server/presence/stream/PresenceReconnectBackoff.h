#pragma once

namespace server {

// The pause after a number of failed connections in a row. Half of it is random, so that players do not all return at
// the same moment. Thread-safe.
class PresenceReconnectBackoff {
 public:
  static constexpr double First = 1, Max = 60;  // seconds
  static double Delay(int failures);  // random: 0.5 to 1 s after the first failure, then 1 to 2 s, 2 to 4 s and so on
};

}  // namespace server
