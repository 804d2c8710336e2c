#pragma once

namespace server {

// How long to wait after so many failed connections in a row. Half of it is random, so that not all players come back
// at the same moment. From any thread.
class PresenceReconnectBackoff {
 public:
  static constexpr double First = 1, Max = 60;  // seconds
  static double Delay(int failures);            // from half of 1 s, 2 s, 4 s and so on to just below it
};

}  // namespace server
