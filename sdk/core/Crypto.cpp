/*
 * Wraps OpenSSL's digests, HMAC, random bytes, Base64 and AES-256 in CBC mode for strings of
 * bytes. Encrypt and Decrypt both get their cipher from MakeCipher, which derives key and vector
 * from password and salt; the salt at the front of the data is therefore all that Decrypt needs
 * besides the password. Check turns a failure of the library into InvalidOperation, while unusable
 * input is reported as InvalidData.
 */
#include "sdk/core/Crypto.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

#include <algorithm>
#include <memory>

#include "base/Errors.h"

namespace sdk {
namespace {
// Encrypted data does not record these numbers, so a change to any of them makes existing data
// unreadable.
constexpr std::size_t saltSize = 16, keySize = 32, vectorSize = 16;
constexpr int iterations = 10000;

// Threads may outlive the program's end, so the library cleans up only after each thread.
[[maybe_unused]] const int ready = OPENSSL_init_crypto(OPENSSL_INIT_NO_ATEXIT, nullptr);

unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }
int Length(std::string_view text) {
  // The library takes lengths as int. The limit lies 255 below the largest int, so the sum of
  // count and rest in Encrypt, at most 16 more than the input, still fits.
  if (text.size() > 0x7FFFFF00) throw base::InvalidData("More than 2 GB of data.");
  return static_cast<int>(text.size());
}

void Check(int answer) {
  if (answer != 1) throw base::InvalidOperation("The cryptographic library failed.");
}

std::string Digest(const EVP_MD* kind, std::string_view bytes) {
  std::string digest(static_cast<std::size_t>(EVP_MD_get_size(kind)), '\0');
  Check(EVP_Digest(bytes.data(), bytes.size(), Bytes(digest), nullptr, kind, nullptr));
  return digest;
}

using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

// The cipher with the key and vector derived from password and salt.
Cipher MakeCipher(std::string_view password, std::string_view salt, bool encrypt) {
  // One derivation yields 48 bytes: the first 32 are the key, the last 16 the vector. A new salt
  // thus changes both.
  std::string derived(keySize + vectorSize, '\0');
  Check(PKCS5_PBKDF2_HMAC(password.data(), Length(password), Bytes(salt), Length(salt), iterations, EVP_sha256(),
                          Length(derived), Bytes(derived)));
  Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  Check(EVP_CipherInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, Bytes(derived), Bytes(derived) + keySize, encrypt));
  return cipher;
}
}  // namespace

std::string Crypto::Sha1(std::string_view bytes) { return Digest(EVP_sha1(), bytes); }
std::string Crypto::Sha256(std::string_view bytes) { return Digest(EVP_sha256(), bytes); }

std::string Crypto::HmacSha256(std::string_view key, std::string_view bytes) {
  std::string digest(32, '\0');
  if (!HMAC(EVP_sha256(), key.data(), Length(key), Bytes(bytes), bytes.size(), Bytes(digest), nullptr)) Check(0);
  return digest;
}

std::string Crypto::RandomBytes(std::size_t count) {
  std::string bytes(count, '\0');
  Check(RAND_bytes(Bytes(bytes), Length(bytes)));
  return bytes;
}

bool Crypto::AreEqual(std::string_view a, std::string_view b) {
  return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

std::string Crypto::ToBase64(std::string_view bytes) {
  // For 4 bytes this reserves (4 + 2) / 3 * 4 + 1 = 9 characters; the library returns 8, and the
  // resize cuts off the null.
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // the library adds a terminating null
  text.resize(static_cast<std::size_t>(EVP_EncodeBlock(Bytes(text), Bytes(bytes), Length(bytes))));
  return text;
}

std::string Crypto::ToHex(std::string_view bytes) {
  constexpr const char* digits = "0123456789abcdef";
  std::string text;
  // A char may be negative, and the shift then copies the sign bit; the mask removes those copies.
  // The byte 0xAF gives "af".
  for (const char byte : bytes) text += {digits[(byte >> 4) & 15], digits[byte & 15]};
  return text;
}

std::string Crypto::FromBase64(std::string_view text) {
  constexpr std::string_view alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
  // The library would also accept blanks and minus signs at the ends, and "=" as a letter.
  const std::string_view end = text.substr(std::min(text.find_first_not_of(alphabet), text.size()));
  // `end` begins at the first character outside the alphabet, so this also rejects padding in the
  // middle. Empty text passes and gives no bytes.
  if (text.size() % 4 != 0 || (!end.empty() && end != "=" && end != "==")) {
    throw base::InvalidData("The text is not valid Base64.");
  }
  std::string bytes(text.size() / 4 * 3, '\0');
  const int count = EVP_DecodeBlock(Bytes(bytes), Bytes(text), Length(text));
  // The library counts padding as zero bytes. "Zm8=" decodes to 3 bytes, and taking off one for
  // the "=" leaves "fo".
  bytes.resize(static_cast<std::size_t>(count) - end.size());
  return bytes;
}

std::string Crypto::Encrypt(std::string_view bytes, std::string_view password) {
  std::string result = RandomBytes(saltSize);
  const Cipher cipher = MakeCipher(password, result, true);
  // Padding adds 1 to 16 bytes, so one extra block is enough. An input of 5 bytes ends as 16 + 16
  // = 32 bytes, one of 16 bytes as 16 + 32 = 48.
  result.resize(saltSize + bytes.size() + vectorSize);
  int count = 0, rest = 0;
  Check(EVP_CipherUpdate(cipher.get(), Bytes(result) + saltSize, &count, Bytes(bytes), Length(bytes)));
  Check(EVP_CipherFinal_ex(cipher.get(), Bytes(result) + saltSize + count, &rest));
  result.resize(saltSize + static_cast<std::size_t>(count + rest));
  return result;
}

std::string Crypto::Decrypt(std::string_view bytes, std::string_view password) {
  // Even empty input is padded to a full block, so Encrypt never returns less than 32 bytes.
  if (bytes.size() < saltSize + vectorSize) throw base::InvalidData("Too short for encrypted data.");
  const Cipher cipher = MakeCipher(password, bytes.substr(0, saltSize), false);
  const std::string_view payload = bytes.substr(saltSize);
  std::string result(payload.size() + vectorSize, '\0');
  int count = 0, rest = 0;
  Check(EVP_CipherUpdate(cipher.get(), Bytes(result), &count, Bytes(payload), Length(payload)));
  // Not left to Check, because wrong padding or an incomplete last block comes from the data or
  // the password, not from the library.
  if (EVP_CipherFinal_ex(cipher.get(), Bytes(result) + count, &rest) != 1) {
    throw base::InvalidData("The data is damaged or was encrypted with another key.");
  }
  result.resize(static_cast<std::size_t>(count + rest));
  return result;
}

}  // namespace sdk
