#include "sdk/identity/JwtTokenExpiry.h"

#include <algorithm>
#include <cmath>

#include "base/Errors.h"
#include "base/Letters.h"
#include "base/Record.h"
#include "sdk/core/Crypto.h"

namespace sdk {
namespace {
std::string PayloadOf(const std::string& token) {
  const std::size_t first = token.find('.'), second = token.find('.', first + 1);
  if (first == std::string::npos || second == std::string::npos) return "";
  if (token.find('.', second + 1) != std::string::npos) return "";
  std::string payload = token.substr(first + 1, second - first - 1);
  std::ranges::replace(payload, '-', '+');
  std::ranges::replace(payload, '_', '/');
  if (payload.size() % 4 == 1) return "";
  payload.append((4 - payload.size() % 4) % 4, '=');
  try {
    return Crypto::FromBase64(payload);
  } catch (const base::InvalidData&) {
    return "";
  }
}

// Returns the number, or empty if the text is not a whole number (900.0, 9e2) or does not fit.
std::optional<std::int64_t> WholeNumber(const std::string& json) {
  const std::size_t digits = json.starts_with('-');
  if (json.size() == digits || json.find_first_not_of("0123456789", digits) != std::string::npos) return std::nullopt;
  try {
    return std::stoll(json);
  } catch (const std::out_of_range&) {
    return std::nullopt;
  }
}
}  // namespace

std::optional<JwtClaims> JwtTokenExpiry::TryGetClaims(const std::string& token) {
  const std::string payload = PayloadOf(token);
  if (!base::IsJsonObject(payload)) return std::nullopt;
  JwtClaims claims;
  for (const auto& [name, value] : base::JsonMembers(payload)) {
    if (name == "exp") claims.ExpirationUnixTimeSeconds = WholeNumber(value);
    if (name == "uid" && value.starts_with('"')) base::FromJsonValue(value, claims.UserId);
  }
  if (base::IsBlank(claims.UserId)) claims.UserId.clear();
  return claims;
}

bool JwtTokenExpiry::IsExpired(const JwtClaims& claims, base::Date utcNow, double clockSkewSeconds) {
  if (clockSkewSeconds < 0) {
    throw base::ArgumentRangeError("Clock skew cannot be negative.", "clockSkew", std::to_string(clockSkewSeconds));
  }
  const auto skew = static_cast<std::int64_t>(std::ceil(clockSkewSeconds));
  return !claims.ExpirationUnixTimeSeconds || *claims.ExpirationUnixTimeSeconds <= utcNow.UnixSeconds() + skew;
}

}  // namespace sdk
