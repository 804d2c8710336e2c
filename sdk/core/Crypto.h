#pragma once
#include <string>
#include <string_view>

namespace sdk {

// Strings hold bytes. Throws if the library fails.
class Crypto {
 public:
  static std::string Sha1(std::string_view bytes);
  static std::string Sha256(std::string_view bytes);
  static std::string HmacSha256(std::string_view key, std::string_view bytes);
  static std::string RandomBytes(std::size_t count);
  static bool AreEqual(std::string_view a, std::string_view b);  // in constant time for texts of equal length

  static std::string ToBase64(std::string_view bytes);
  static std::string FromBase64(std::string_view text);  // throws InvalidData if invalid
  static std::string ToHex(std::string_view bytes);      // lower case

  // Uses AES with a key derived from the password and a new salt. The result begins with the salt.
  static std::string Encrypt(std::string_view bytes, std::string_view password);
  // Throws InvalidData for most wrong passwords and some damage. Otherwise returns wrong bytes, so add a checksum.
  static std::string Decrypt(std::string_view bytes, std::string_view password);
};

}  // namespace sdk
