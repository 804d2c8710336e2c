#pragma once
#include <string>
#include <string_view>

namespace sdk {

// Digests, keys and encryption. Texts hold bytes. A failure of the library is an exception.
class Crypto {
 public:
  static std::string Sha1(std::string_view bytes);
  static std::string Sha256(std::string_view bytes);
  static std::string HmacSha256(std::string_view key, std::string_view bytes);
  static std::string RandomBytes(std::size_t count);
  static bool AreEqual(std::string_view a, std::string_view b);  // takes the same time wherever they differ

  static std::string ToBase64(std::string_view bytes);
  static std::string FromBase64(std::string_view text);  // InvalidData when it is none
  static std::string ToHex(std::string_view bytes);      // in lower case

  // AES with a key made from the password and a new salt, which comes first in the result.
  static std::string Encrypt(std::string_view bytes, std::string_view password);
  static std::string Decrypt(std::string_view bytes, std::string_view password);  // InvalidData for another password
};

}  // namespace sdk
