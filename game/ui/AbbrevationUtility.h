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
};

}  // namespace game
