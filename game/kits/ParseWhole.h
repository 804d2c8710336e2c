#pragma once
#include <cstdint>
#include <optional>
#include <string_view>

namespace game {

// A decimal number with an optional sign and white space around it; none for every other text.
std::optional<std::int64_t> ParseWhole(std::string_view text);

}  // namespace game
