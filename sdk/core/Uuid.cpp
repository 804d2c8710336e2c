/*
 * Turns 16 random bytes into the text of a version 4 UUID.
 */
#include "sdk/core/Uuid.h"

#include "sdk/core/Crypto.h"

namespace sdk {

std::string NewUuid() {
  std::string bytes = Crypto::RandomBytes(16);
  bytes[6] = static_cast<char>((bytes[6] & 0x0F) | 0x40);
  bytes[8] = static_cast<char>((bytes[8] & 0x3F) | 0x80);
  std::string text = Crypto::ToHex(bytes);
  // Goes from back to front, so each insertion leaves the smaller offsets valid.
  for (const std::size_t end : {20u, 16u, 12u, 8u}) text.insert(end, "-");
  return text;
}

}  // namespace sdk
