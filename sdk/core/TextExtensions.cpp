#include "sdk/core/TextExtensions.h"

#include "base/Letters.h"
#include "sdk/core/Crypto.h"

namespace sdk {

std::string ToHexString(std::string_view bytes) { return base::ToUpper(Crypto::ToHex(bytes)); }
std::string ToSha1(std::string_view text) { return ToHexString(Crypto::Sha1(text)); }

std::string TruncateToBytes(std::string_view text, std::size_t maxBytes) {
  if (text.size() <= maxBytes) return std::string(text);
  std::string whole;
  for (std::string_view rest = text.substr(0, maxBytes); !rest.empty();) {
    const std::string_view before = rest;
    const bool isReadable = base::TakeCharacter(rest) != 0xFFFD;
    if (isReadable) whole += before.substr(0, before.size() - rest.size());
  }
  return whole;
}

}  // namespace sdk
