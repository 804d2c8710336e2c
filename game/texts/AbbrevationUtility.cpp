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

namespace {
struct Marks {
  char point;
  char32_t thousands;
};

// As people write numbers where the device is at home, also where the game speaks English to them.
Marks MarksOfDevice() {
  constexpr Marks english{'.', ','}, german{',', '.'}, french{',', 0xA0}, swiss{'.', U'\u2019'};
  static constexpr std::string_view likeGerman[] = {"az", "bs", "ca", "da", "de", "el", "es", "eu", "gl", "hr", "id",
                                                    "in", "is", "it", "mk", "nl", "pt", "ro", "sl", "sr", "tr", "vi"};
  static constexpr std::string_view likeFrench[] = {"be", "bg", "cs", "et", "fi", "fr", "hu", "hy", "ka", "kk", "ky",
                                                    "lt", "lv", "nb", "nn", "no", "pl", "ru", "sk", "sq", "sv", "uk"};
  // Where Spanish is written with a point.
  static constexpr std::string_view americas[] = {"419", "BZ", "CU", "DO", "GT", "HN", "MX",
                                                  "NI",  "PA", "PE", "PR", "SV", "US"};
  const std::string locale = engine::Device::Language();
  const std::string_view place = locale, language = place.substr(0, place.find('_'));
  const std::string_view country = place.substr(std::min(language.size() + 1, place.size()));
  const auto isIn = [](const auto& list, std::string_view one) { return std::ranges::count(list, one) > 0; };
  if (country == "CH" && (language == "de" || language == "it")) return swiss;
  if (language == "es" && isIn(americas, country)) return english;
  return isIn(likeGerman, language) ? german : isIn(likeFrench, language) ? french : english;
}
}  // namespace

char AbbrevationUtility::DecimalPoint() { return MarksOfDevice().point; }
char32_t AbbrevationUtility::ThousandsMark() { return MarksOfDevice().thousands; }

// With all its digits, and as the player writes them.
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
    base::LogError("[AbbrevationUtility] {} => {}", Plain(sample), AbbreviateNumber(sample, true, 4));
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
