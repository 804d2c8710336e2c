#pragma once
#include <string>

namespace game {

// Short texts for the second mode's buttons.
class Formatter {
 public:
  // Shortened numbers and times are rounded down.
  static std::string FormatNumber(double number);        // such as 999, 1.9K, 12.0M
  static std::string FormatNumberDetail(double number);  // such as 9999, 12.34K
  static std::string FormatTime(double seconds);         // such as 47:59:59; at least 0
};

}  // namespace game
