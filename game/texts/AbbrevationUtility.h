#pragma once
#include <string>

namespace game {

// Numbers as short texts: 12.1k, 5.54M, 8.95B.
class AbbrevationUtility {
 public:
  // Numbers with fewer digits than that stay as they are.
  static std::string AbbreviateNumber(double number, bool abbreviate, int minDigits);
  static std::string AbbreviateScore(double score);
  static std::string AbbreviateCoins(double coins);

  // For the style of a text that shows long numbers.
  static char32_t ThousandsMark();
  static char DecimalPoint();  // of the device's language and country

  // ---- for callers outside this game ----
  static void ShowTest();  // writes samples into the log, for developers
};

}  // namespace game
