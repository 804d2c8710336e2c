#include "sdk/core/TextExtensions.h"

#include "base/Letters.h"
#include "sdk/core/Crypto.h"

namespace sdk {

std::string ToHexString(std::string_view bytes) { return base::ToUpper(Crypto::ToHex(bytes)); }
std::string ToSha1(std::string_view text) { return ToHexString(Crypto::Sha1(text)); }

std::string TruncateToBytes(std::string_view text, std::size_t maxBytes) {
  if (text.size() <= maxBytes) return std::string(text);
  std::size_t end = maxBytes;
  while (end > 0 && !base::BeginsLetter(text[end])) --end;
  return std::string(text.substr(0, end));
}

}  // namespace sdk
