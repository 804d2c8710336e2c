#pragma once
#include <memory>
#include <string>
#include <vector>

#include "base/Time.h"
#include "game/common/helpers/OfPlayer.h"

namespace game {

// The clock of the world map: shields, quests, earnings.
class ITimeProvider {
 public:
  virtual ~ITimeProvider() = default;
  virtual base::Date LocalNow() const = 0;
  virtual base::Date UtcNow() const = 0;
};
class TimeProvider : public ITimeProvider {  // the device's clock
 public:
  base::Date LocalNow() const override { return base::Date::Now(); }
  base::Date UtcNow() const override { return base::Date::UtcNow(); }
};

// State and helpers shared by the whole world map.
class ServiceLocator {
 public:
  // How much the last level or the last paint bucket adds to the player's country, in percent of the country.
  inline static OfPlayer<float> LastCompletedPercent;

  inline static OfPlayer<int> CompletedCountriesCount;  // number of countries that the player has ever owned

  // Pictures of prizes, from the smallest to the largest.
  inline static std::vector<std::string> coinsSprites = {"icons/coin", "icons/money-bag", "icons/treasure-chest"},
                                         gemsSprites = {"icons/gem-stone"};

  inline static std::shared_ptr<const ITimeProvider> timeProvider = std::make_shared<game::TimeProvider>();
  static const ITimeProvider& TimeProvider() { return *timeProvider; }

  static int GetGameCount(bool alsoLost = false);       // number of won levels; with `alsoLost`, of all played levels
  static std::string TimeSpanToString(double seconds);  // such as "2d 23h", "5h 12m", "3m 20s"
};

}  // namespace game
