#include "base/ParseNumber.h"

#include <charconv>
#include <cmath>
#include <cstdlib>
#include <string>

#include "base/Letters.h"

namespace base {

std::optional<std::int64_t> ParseWhole(std::string_view text) {
  text = Trim(text);
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  std::int64_t value = 0;
  const char* end = text.data() + text.size();
  const auto [rest, error] = std::from_chars(text.data(), end, value);
  if (error != std::errc() || rest != end) return std::nullopt;
  return value;
}

std::optional<double> ParseNumber(std::string_view text) {
  const std::string digits(Trim(text));
  if (digits.empty() || digits.find_first_not_of("+-.0123456789eE") != digits.npos) return std::nullopt;
  char* end = nullptr;  // the standard libraries of phones have no std::from_chars for double
  const double value = std::strtod(digits.c_str(), &end);
  if (*end || !std::isfinite(value)) return std::nullopt;
  return value;
}

}  // namespace base
