#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Hebrew, Arabic and similar scripts, which run from right to left. Numbers and foreign words in them do not.
class LeftwardScript {
 public:
  static bool Has(char32_t character);         // true for a letter of such a script
  static bool IsAllOf(std::string_view text);  // it has such letters, and none of other scripts
  // The nesting level of each character in text of mixed direction. Odd levels run from right to left.
  static std::vector<signed char> Levels(std::u32string text);
  static char32_t Mirrored(char32_t bracket);  // returns the opposite bracket; other characters stay the same
};

}  // namespace engine
