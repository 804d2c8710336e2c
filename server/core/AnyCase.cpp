#include "server/core/AnyCase.h"

#include <algorithm>

namespace server {

static char Lower(char letter) { return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 32) : letter; }

std::string ToLower(std::string text) {
  std::ranges::transform(text, text.begin(), Lower);
  return text;
}
bool IsSameInAnyCase(std::string_view a, std::string_view b) { return std::ranges::equal(a, b, {}, Lower, Lower); }
bool HasInAnyCase(std::string_view text, std::string_view part) {
  return part.empty() || !std::ranges::search(text, part, {}, Lower, Lower).empty();
}

}  // namespace server
