/*
 * Describes a secret for the log by its length and a short hash, so that two values can be
 * compared without being shown.
 */
#include "server/core/SecretLogFormat.h"

#include <algorithm>

#include "base/Text.h"
#include "sdk/core/Crypto.h"

namespace server {

// As other clients count them: characters beyond the first 65,536 count twice.
static std::ptrdiff_t LengthOf(const std::string& text) {
  // Bytes of the form 10xxxxxx continue a UTF-8 character and are skipped, so "é" counts once; an
  // emoji of four bytes counts in both lines, thus twice.
  return std::ranges::count_if(text, [](unsigned char byte) { return (byte & 0xC0) != 0x80; }) +
         std::ranges::count_if(text, [](unsigned char byte) { return byte >= 0xF0; });
}

std::string SecretLogFormat::Describe(const std::string& secret) {
  return secret.empty() ? "<empty>" : base::Format("len={} sha8={}", LengthOf(secret), ComputeFingerprint(secret));
}

std::string SecretLogFormat::ComputeFingerprint(const std::string& secret) {
  return sdk::Crypto::ToHex(sdk::Crypto::Sha256(secret).substr(0, 4));
}

}  // namespace server
