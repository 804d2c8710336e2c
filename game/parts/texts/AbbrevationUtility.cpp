/*
 * Turns numbers into short texts with the separators of the device's locale. AbbreviateScore and
 * AbbreviateCoins take their switch and digit limit from the configuration and pass them to
 * AbbreviateNumber, which picks the unit. Short scales and rounds the number, and Plain writes the
 * digits and replaces the decimal point. The locale is read again at each request for a separator.
 */
#include "game/parts/texts/AbbrevationUtility.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "base/Log.h"
#include "base/Text.h"
#include "engine/platform/Device.h"
#include "game/common/config/Config.h"
#include "game/common/config/ServiceConfigs.h"

namespace game {

namespace {
// The thousands mark needs the wider type because a no-break space and a curly apostrophe are not
// ASCII characters.
struct Marks {
  char point;
  char32_t thousands;
};

// The separators for the device's language and country, even if the game shows its texts in English. An entry for a
// country, such as "de_CH", wins over the entry for its language.
Marks MarksOfDevice() {
  constexpr Marks english{'.', ','}, german{',', '.'}, french{',', 0xA0}, swiss{'.', U'\u2019'};
  static constexpr std::string_view likeEnglish[] = {"es_419", "es_BR", "es_BZ", "es_CU", "es_DO", "es_GT", "es_HN",
                                                     "es_MX",  "es_NI", "es_PA", "es_PE", "es_PR", "es_SV", "es_US"};
  static constexpr std::string_view likeSwiss[] = {"de_CH", "de_LI", "en_CH", "it_CH"};
  static constexpr std::string_view likeGerman[] = {
      "ar_DZ", "ar_LB", "ar_LY", "ar_MA", "ar_MR", "ar_TN", "ast",   "az",    "bs",    "ca",    "da",    "de",    "dsb",
      "el",    "en_AT", "en_BE", "en_DE", "en_DK", "en_ES", "en_ID", "en_IT", "en_NL", "en_PL", "en_RO", "en_SI", "es",
      "eu",    "fo",    "fur",   "fy",    "gl",    "hr",    "hsb",   "id",    "in",    "is",    "it",    "jv",    "kl",
      "ku",    "lb",    "ln",    "lo",    "mk",    "ms_BN", "ms_ID", "nds",   "nl",    "ps",    "pt",    "qu_BO", "ro",
      "rw",    "sc",    "sl",    "sr",    "su",    "sw_CD", "tr",    "vi",    "wo"};
  static constexpr std::string_view likeFrench[] = {
      "af",    "be",    "bg",    "br",    "cs",    "en_CZ", "en_EE", "en_FI", "en_FR", "en_GE", "en_HU", "en_LT",
      "en_LV", "en_NO", "en_PT", "en_SE", "en_SK", "en_UA", "en_ZA", "et",    "ff",    "fi",    "fr",    "hu",
      "hy",    "ka",    "kab",   "kk",    "ky",    "lt",    "lv",    "nb",    "nn",    "no",    "oc",    "pl",
      "rm",    "ru",    "sah",   "se",    "sk",    "sq",    "sv",    "tg",    "tk",    "tt",    "uk",    "uz"};
  const auto isIn = [](const auto& list, std::string_view one) { return std::ranges::count(list, one) > 0; };
  const std::string locale = engine::Device::Language();
  // Tries the full locale first, then the language alone: "de_CH" is found at once as Swiss, while
  // "de_AT" is in no list and falls back to "de", which is German. Without an underscore, both
  // places are the same text.
  for (const std::string& place : {locale, locale.substr(0, locale.find('_'))}) {
    if (isIn(likeEnglish, place)) return english;
    if (isIn(likeSwiss, place)) return swiss;
    if (isIn(likeGerman, place)) return german;
    if (isIn(likeFrench, place)) return french;
  }
  // Languages in none of the lists get the English marks.
  return english;
}
}  // namespace

char AbbrevationUtility::DecimalPoint() { return MarksOfDevice().point; }
char32_t AbbrevationUtility::ThousandsMark() { return MarksOfDevice().thousands; }

// The whole number with all its digits, and the player's decimal point.
static std::string Plain(double number) {
  constexpr double largest = 1e15;
  if (number == std::trunc(number)) {  // this way allocates no memory, since scores change while the ball falls
    // Below this limit the number fits into 64 bits; converting a double that does not fit would
    // be undefined behaviour.
    return std::abs(number) < largest ? std::to_string(static_cast<std::int64_t>(number))
                                      : base::Format("{:.0f}", number);
  }
  std::string text = base::Format("{}", number);
  // The formatted text has a '.' whatever the locale, so it is replaced afterwards.
  std::ranges::replace(text, '.', AbbrevationUtility::DecimalPoint());
  return text;
}
// With up to two decimals. Halves are rounded away from zero.
static std::string Short(double number, double unit) { return Plain(std::round(number * 100 / unit) / 100); }

std::string AbbrevationUtility::AbbreviateNumber(double number, bool abbreviate, int minDigits) {
  // The smallest number with `minDigits` digits: 4 gives 1000. Values below 1 count as 1.
  const double smallest = std::pow(10, std::max(minDigits, 1) - 1);
  // Negative numbers end here too, so they are never abbreviated.
  if (!abbreviate || number < smallest) return Plain(number);
  // The largest unit is tested first, since a number of billions also passes the tests below. For
  // example, 5,541,990 becomes 554.199 hundredths of a million, rounds to 554 and gives "5.54M"
  // with an English point.
  if (number >= 1e9) return Short(number, 1e9) + "B";
  if (number >= 1e6) return Short(number, 1e6) + "M";
  if (number >= 1e3) return Short(number, 1e3) + "k";
  // Reached only by numbers below 1000 when `minDigits` is under 4. They lose their decimals here,
  // so 512.4 gives "512".
  return Plain(std::round(number));
}

void AbbrevationUtility::ShowTest() {
  // With a limit of 4 digits, 101 stays as it is and 1,010 is the first sample to be shortened.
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
