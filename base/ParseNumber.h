#pragma once
#include <cstdint>
#include <optional>
#include <string_view>

namespace base {

// Read decimal numbers with an optional sign and surrounding white space. Return std::nullopt for any other text.
std::optional<std::int64_t> ParseWhole(std::string_view text);
std::optional<double> ParseNumber(std::string_view text);  // accepts "1.5" and "2e3"; the result is finite

}  // namespace base
