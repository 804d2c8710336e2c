/*
 * Reads a whole text as one 64-bit number, or gives nothing.
 */
#include "game/kits/ParseWhole.h"

#include <charconv>

#include "base/Letters.h"

namespace game {

std::optional<std::int64_t> ParseWhole(std::string_view text) {
  text = base::Trim(text);
  // std::from_chars accepts a minus but no plus. "+-5" keeps its plus and is therefore refused.
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  std::int64_t value = 0;
  const char* end = text.data() + text.size();
  const auto [rest, error] = std::from_chars(text.data(), end, value);
  // Refuses empty text, overflow, and leftovers as in "12x".
  if (error != std::errc() || rest != end) return std::nullopt;
  return value;
}

}  // namespace game
