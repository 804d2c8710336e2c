#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Hebrew, Arabic and the like are written from right to left. Numbers and other letters among them are not.
class LeftwardScript {
 public:
  static bool Has(char32_t character);         // a letter of one
  static bool IsAllOf(std::string_view text);  // it has such letters, and none of another script
  // How deep each character lies in text that runs the other way: if that is odd, it runs from right to left.
  static std::vector<signed char> Levels(std::u32string text);
  static char32_t Mirrored(char32_t bracket);  // anything else stays as it is
};

}  // namespace engine
