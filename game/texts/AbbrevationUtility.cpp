#include "game/texts/AbbrevationUtility.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "base/Log.h"
#include "base/Text.h"
#include "engine/platform/Device.h"
#include "game/config/Config.h"
#include "game/config/ServiceConfigs.h"

namespace game {

char AbbrevationUtility::DecimalPoint() {
  static const std::string_view withComma[] = {"de", "es", "fr", "it", "pt", "ru"};
  // Where Spanish is written with a point.
  static const std::string_view withPoint[] = {"419", "BZ", "CU", "DO", "GT", "HN", "MX",
                                               "NI",  "PA", "PE", "PR", "SV", "US"};
  const std::string locale = engine::Device::Language(), language = locale.substr(0, 2);
  if (language == "es" && locale.size() > 3 && std::ranges::count(withPoint, locale.substr(3)) > 0) return '.';
  return std::ranges::count(withComma, language) > 0 ? ',' : '.';
}

char32_t AbbrevationUtility::ThousandsMark() {
  const std::string language = engine::Device::Language().substr(0, 2);
  if (language == "fr" || language == "ru") return 0xA0;
  return DecimalPoint() == '.' ? ',' : '.';
}

// With all its digits, and in the player's language.
static std::string Plain(double number) {
  constexpr double largest = 1e15;
  if (number == std::trunc(number)) {  // scores change while the ball falls: the first way takes no memory
    return std::abs(number) < largest ? std::to_string(static_cast<std::int64_t>(number))
                                      : base::Format("{:.0f}", number);
  }
  std::string text = base::Format("{}", number);
  std::ranges::replace(text, '.', AbbrevationUtility::DecimalPoint());
  return text;
}
// With up to two decimals; halves go away from zero.
static std::string Short(double number, double unit) { return Plain(std::round(number * 100 / unit) / 100); }

std::string AbbrevationUtility::AbbreviateNumber(double number, bool abbreviate, int minDigits) {
  const double smallest = std::pow(10, std::max(minDigits, 1) - 1);
  if (!abbreviate || number < smallest) return Plain(number);
  if (number >= 1e9) return Short(number, 1e9) + "B";
  if (number >= 1e6) return Short(number, 1e6) + "M";
  if (number >= 1e3) return Short(number, 1e3) + "k";
  return Plain(std::round(number));
}

void AbbrevationUtility::ShowTest() {
  for (const double sample : {101.0, 1'010.0, 12'010.0, 12'099.0, 45'100.0, 554'100.0, 5'541'990.0, 10'100'000.0,
                              80'500'230.0, 894'500'230.0, 8'945'002'300.0, 89'450'023'000.0, 894'500'230'000.0}) {
    base::LogError("{} => {}", Plain(sample), AbbreviateNumber(sample, true, 4));
  }
}

std::string AbbrevationUtility::AbbreviateScore(double score) {
  const VTL_NumberAbbreviationConfig& config = Config<VTL_NumberAbbreviationConfig>();
  return AbbreviateNumber(score, config.abbreviateScore, config.scoreMinDigits);
}
std::string AbbrevationUtility::AbbreviateCoins(double coins) {
  const VTL_NumberAbbreviationConfig& config = Config<VTL_NumberAbbreviationConfig>();
  return AbbreviateNumber(coins, config.abbreviateCoins, config.coinMinDigits);
}

}  // namespace game
