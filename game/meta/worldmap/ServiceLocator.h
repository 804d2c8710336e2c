#pragma once
#include <string>
#include <vector>

namespace game {

// Small questions that the whole world map asks.
class ServiceLocator {
 public:
  inline static float LastCompletedPercent = 0;  // what the last level adds to a country, in hundredths of it

  inline static int CompletedCountriesCount = 0;  // that the player has ever had, since the start of the program

  // Of prizes, from the smallest to the largest.
  inline static std::vector<std::string> coinsSprites = {"icons/coin", "icons/money-bag", "icons/treasure-chest"},
                                         gemsSprites = {"icons/gem-stone"};

  static int GetGameCount(bool alsoLost = false);       // levels won so far
  static std::string TimeSpanToString(double seconds);  // "2d 23h", "5h 12m", "3m 20s"
};

}  // namespace game
