#pragma once
#include <array>
#include <cstdint>
#include <string>

namespace server {

// Random ids that sort by the time of their making, as "0192f0c8-51a3-7cc0-9a1b-0123456789ab".
class UuidV7 {
 public:
  static std::string Create();
  static std::string Create(std::int64_t unixTimeMs, std::array<std::uint8_t, 10> random);
  static bool IsCanonicalV7(const std::string& value);
  static std::string Format(const std::array<std::uint8_t, 16>& bytes);
};

// The user id that this device proposes for an account that the server makes for it. Spent once an account has it: then
// it never comes back, also when the disk is full. Main thread, as the preferences are; only Cached and IsHeldIdOf from
// any. Elsewhere GetOrMint throws base::InvalidOperation, and the others leave the id and say so in the log.
class PreferredIdStore {
 public:
  static std::string GetOrMint();
  static std::string Cached();  // empty until this launch has needed it; without a look at the disk
  // The next account gets another one. `after` tells the log why, as "the logout".
  static void Rotate(const std::string& after);
  static void RetireIfOwnedBy(const std::string& userId, const std::string& after);  // he has it now
  static bool IsHeldIdOf(const std::string& userId);                                 // whether that is the cached one
  static void Forget();  // the player's folder is another one
};

}  // namespace server
