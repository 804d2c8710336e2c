#pragma once
#include <array>
#include <cstdint>
#include <string>

namespace server {

// Random ids that sort by creation time, such as "0192f0c8-51a3-7cc0-9a1b-0123456789ab".
class UuidV7 {
 public:
  static std::string Create();
  static std::string Create(std::int64_t unixTimeMs, std::array<std::uint8_t, 10> random);
  static bool IsCanonicalV7(const std::string& value);
  static std::string Format(const std::array<std::uint8_t, 16>& bytes);
};

// The user id that this device proposes for a new account. Once an account has it, it is never proposed again, even if
// the disk is full. Call GetOrMint, Rotate and RetireIfOwnedBy on the main thread. On other threads, GetOrMint throws
// base::InvalidOperation unless the id is cached, and the other two keep the id.
class PreferredIdStore {
 public:
  static std::string GetOrMint();
  static std::string Cached();  // never reads the disk; empty until this launch has needed the id
  // The next account gets another id. `after` is the reason for the log, such as "the logout".
  static void Rotate(const std::string& after);
  // Call when an account has the id `userId`. If this device proposes that id, does the same as Rotate.
  static void RetireIfOwnedBy(const std::string& userId, const std::string& after);
  static bool IsHeldIdOf(const std::string& userId);  // whether `userId` is the cached id
  static void Forget();                               // call when the player's folder has changed
};

}  // namespace server
