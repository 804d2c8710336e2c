/*
 * Formats numbers with a unit letter and a fixed count of decimals, and times as hours, minutes
 * and seconds. Shortened numbers are cut, not rounded, so they never show more than there is.
 */
#include "game/parts/texts/Formatter.h"

#include <algorithm>
#include <cmath>

#include "base/Text.h"
#include "game/parts/texts/AbbrevationUtility.h"

namespace game {

// Shortens to thousands, millions and so on, for numbers from `shortFrom`.
static std::string Shorten(double number, double shortFrom, int decimals) {
  if (number < shortFrom) return base::Format("{}", static_cast<std::int64_t>(std::round(number)));
  const double steps = std::pow(10, decimals);
  double unit = 1e3;
  const char* letter = "KMBT";
  // Stops at T, so larger numbers just get more digits: 5e15 gives 5000 T.
  for (; number >= unit * 1e3 && *letter != 'T'; unit *= 1e3) ++letter;
  // For 12,345 with two decimals, 1234.5 is cut to 1234 and gives 12.34.
  const double cut = std::floor(number / (unit / steps)) / steps;
  std::string text = decimals == 1 ? base::Format("{:.1f}", cut) : base::Format("{:.2f}", cut);
  std::ranges::replace(text, '.', AbbrevationUtility::DecimalPoint());
  return text + *letter;
}

std::string Formatter::FormatNumber(double number) { return Shorten(number, 1e3, 1); }
std::string Formatter::FormatNumberDetail(double number) { return Shorten(number, 1e4, 2); }
std::string Formatter::FormatTime(double seconds) {
  // Negative times show as zero.
  const std::int64_t whole = std::max<std::int64_t>(static_cast<std::int64_t>(seconds), 0);
  return base::Format("{:02}:{:02}:{:02}", whole / 3600, whole / 60 % 60, whole % 60);
}

}  // namespace game
