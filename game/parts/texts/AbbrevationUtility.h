#pragma once
#include <string>

namespace game {

// Numbers as short texts: 12.1k, 5.54M, 8.95B.
class AbbrevationUtility {
 public:
  // Does not abbreviate numbers with fewer than `minDigits` digits.
  static std::string AbbreviateNumber(double number, bool abbreviate, int minDigits);
  static std::string AbbreviateScore(double score);
  static std::string AbbreviateCoins(double coins);

  // The separators of the device's language and country. For unabbreviated numbers, set TextStyle::thousands to
  // ThousandsMark.
  static char32_t ThousandsMark();
  static char DecimalPoint();

  // ---- for callers outside this game ----
  static void ShowTest();  // logs samples, for developers
};

}  // namespace game
