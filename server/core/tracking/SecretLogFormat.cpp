/*
 * Turns a secret into a log text that keeps null, empty and filled values apart.
 */
#include "server/core/tracking/SecretLogFormat.h"

#include "base/Letters.h"
#include "base/Text.h"
#include "sdk/core/Crypto.h"

namespace server {

std::string SecretLogFormat::Describe(const std::optional<std::string>& secret) {
  if (!secret) return "<null>";
  if (secret->empty()) return "<empty>";
  // The length counts UTF-16 units, not bytes.
  return base::Format("len={} sha8={}", base::Utf16Length(*secret), ComputeFingerprint(*secret));
}

std::string SecretLogFormat::ComputeFingerprint(const std::string& secret) {
  // Four bytes of the hash give eight hex digits.
  return sdk::Crypto::ToHex(sdk::Crypto::Sha256(secret).substr(0, 4));
}

}  // namespace server
