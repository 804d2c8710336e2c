#pragma once
#include <array>
#include <string>
#include <vector>

#include "base/Record.h"

namespace game {

struct CountryMilestonesPrize {
  std::string currencyType;  // "COIN" or "GEM"
  float chance = 0;          // against the others
  int quantity = 0;
  bool IsGem() const { return currencyType == "GEM"; }
  static const base::Record& Fields();
};

// Gifts on the way through a country. assets/tables/gifts.json has their prizes.
class CountryMilestonesController {
 public:
  static bool IsActive();
  static std::vector<float> Fractions();  // how full the country is where they stand
  static const std::vector<CountryMilestonesPrize>& Prizes();
  static std::string PictureOf(const CountryMilestonesPrize& prize);  // the more coins, the richer
  // `at`: 0 to 1, where in the sum of all chances. Prizes without a chance are never drawn.
  static const CountryMilestonesPrize& Draw(const std::vector<CountryMilestonesPrize>& prizes, double at);
  static CountryMilestonesPrize Claim();  // draws one and pays it at once
};

}  // namespace game
