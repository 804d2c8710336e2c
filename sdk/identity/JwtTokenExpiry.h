#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "base/Time.h"

namespace server {

// What the client reads of a session token. The signature is the server's business.
struct JwtClaims {
  std::optional<std::int64_t> ExpirationUnixTimeSeconds = {};
  std::string UserId = {};  // may be empty
  bool HasExpiration() const { return ExpirationUnixTimeSeconds.has_value(); }
};

class JwtTokenExpiry {
 public:
  static std::optional<JwtClaims> TryGetClaims(const std::string& token);  // none when it is no such token
  // A token without an expiry counts as expired, and so does one that expires within the skew.
  static bool IsExpired(const JwtClaims& claims, base::Date utcNow, double clockSkewSeconds);
};

}  // namespace server
