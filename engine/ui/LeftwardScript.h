#pragma once
#include <string_view>

namespace engine {

// Hebrew, Arabic and the like are written from right to left. Numbers among them are not.
class LeftwardScript {
 public:
  static bool Has(char32_t character);         // a letter or mark of one
  static bool IsAllOf(std::string_view text);  // it has such letters, and none of another script
  static bool IsForeign(char32_t character);   // a letter of another script
  static bool IsOfNumber(char32_t character);  // a digit, or an Arabic point between digits
  static char32_t Mirrored(char32_t bracket);  // anything else stays as it is
};

}  // namespace engine
