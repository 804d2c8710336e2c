#pragma once
#include <string>

namespace game {

// Texts of the second mode, short enough for a button.
class Formatter {
 public:
  // Cut down, never raised.
  static std::string FormatNumber(double number);        // 999, 1.9K, 12.0M
  static std::string FormatNumberDetail(double number);  // 9999, 12.34K
  static std::string FormatTime(double seconds);         // 47:59:59; never below 0
};

}  // namespace game
