#pragma once
#include <string>

namespace game {

// Small questions that the whole world map asks.
class ServiceLocator {
 public:
  inline static float LastCompletedPercent = 0;  // what the last level adds to a country, in hundredths of it

  static int GetGameCount(bool alsoLost = false);       // levels won so far
  static std::string TimeSpanToString(double seconds);  // "2d 23h", "5h 12m", "3m 20s"
};

}  // namespace game
