#pragma once
#include <cstdint>
#include <optional>
#include <string_view>

namespace base {

// Decimal numbers with an optional sign and white space around them; none for every other text.
std::optional<std::int64_t> ParseWhole(std::string_view text);
std::optional<double> ParseNumber(std::string_view text);  // also "1.5" and "2e3"; never infinite

}  // namespace base
