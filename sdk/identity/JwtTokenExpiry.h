#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "base/Time.h"

namespace sdk {

// The claims that the client reads from a token of the server or of Google. The client does not check the signature.
struct JwtClaims {
  std::optional<std::int64_t> ExpirationUnixTimeSeconds = {};
  std::string UserId = {};  // may be empty
  bool HasExpiration() const { return ExpirationUnixTimeSeconds.has_value(); }
};

class JwtTokenExpiry {
 public:
  static std::optional<JwtClaims> TryGetClaims(const std::string& token);  // empty if `token` is not a JWT
  // Tokens without an expiry, or that expire within the skew, count as expired.
  static bool IsExpired(const JwtClaims& claims, base::Date utcNow, double clockSkewSeconds);
};

}  // namespace sdk
