/*
 * Builds ids that sort by time and keeps one of them as the id that this device proposes for its
 * next account. The proposal lives in a cache for this launch, in the preferences, and in a marker
 * file without which the stored text does not count. A lookup tries the cache, then the stored id,
 * and mints a new one last. Retiring an id compares it with the proposal and mints a replacement
 * if they match.
 */
#include "server/auth/PreferredIdStore.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <mutex>

#include "base/Errors.h"
#include "base/Letters.h"
#include "base/MainThread.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "sdk/core/Crypto.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using engine::Preferences;

// ---- ids ----

std::string UuidV7::Create() {
  std::array<std::uint8_t, 10> random{};
  const std::string bytes = sdk::Crypto::RandomBytes(random.size());
  std::ranges::copy(bytes, random.begin());
  using namespace std::chrono;
  const auto now = duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
  // The clamp keeps a wrong clock from failing the call: a time before 1970 becomes 0, which the
  // other overload accepts.
  return Create(std::clamp<std::int64_t>(now, 0, (std::int64_t{1} << 48) - 1), random);
}

std::string UuidV7::Create(std::int64_t unixTimeMs, std::array<std::uint8_t, 10> random) {
  if (unixTimeMs < 0 || unixTimeMs >> 48 != 0) {
    throw base::ArgumentRangeError("Must fit in 48 bits", "unixTimeMs", std::to_string(unixTimeMs));
  }
  std::array<std::uint8_t, 16> bytes{};
  // The most significant byte goes first, so the text sorts by time: 0x0192f0c851a3 gives shifts
  // of 40, 32 and so on down to 0, and the id starts with "0192f0c8-51a3".
  for (std::size_t i = 0; i < 6; ++i) bytes[i] = static_cast<std::uint8_t>(unixTimeMs >> (40 - 8 * i));
  std::ranges::copy(random, bytes.begin() + 6);
  // Version and variant overwrite six of the 80 random bits. A random 0xFF becomes 0x7F here and
  // 0xBF in byte 8, which gives the digits that IsCanonicalV7 expects.
  bytes[6] = static_cast<std::uint8_t>((bytes[6] & 0x0F) | 0x70);
  bytes[8] = static_cast<std::uint8_t>((bytes[8] & 0x3F) | 0x80);
  return Format(bytes);
}

std::string UuidV7::Format(const std::array<std::uint8_t, 16>& bytes) {
  std::string text = sdk::Crypto::ToHex(std::string(bytes.begin(), bytes.end()));
  // Inserting from the back keeps the smaller positions valid. The dashes end up at 8, 13, 18 and
  // 23.
  for (const std::size_t place : {20u, 16u, 12u, 8u}) text.insert(place, "-");
  return text;
}

bool UuidV7::IsCanonicalV7(const std::string& value) {
  constexpr std::string_view pattern = "xxxxxxxx-xxxx-7xxx-vxxx-xxxxxxxxxxxx";
  // The lengths are compared too, so an empty or longer text fails. Capital letters also fail.
  return std::ranges::equal(value, pattern, [](char letter, char expected) {
    if (expected == 'x') return (letter >= '0' && letter <= '9') || (letter >= 'a' && letter <= 'f');
    if (expected == 'v') return letter == '8' || letter == '9' || letter == 'a' || letter == 'b';
    return letter == expected;
  });
}

// ---- the proposed id ----

namespace {
constexpr const char* key = "nakama.preferred_id";
std::mutex mutex;
std::string cached;

std::string Keep(const std::string& id) {
  const std::lock_guard lock(mutex);
  return cached = id;
}

// The stored id is valid only while this file exists: on a full disk the id cannot be replaced, but a file can be
// removed.
std::string UnspentMark() { return engine::Files::PlayerFolder() + "/preferred_id_unspent"; }

constexpr const char* wrongThread = "the preferences can be used on the main thread only";
bool IsElsewhere() { return !base::MainThread::IsCurrent(); }
void TellWrongThread(const std::string& after) {
  NakamaLogger::Auth().Warn(
      "Could not replace the preferred id after {} ({}); a later sign-in or logout on the main thread replaces it.",
      after, wrongThread);
}

// False if the new id could not be stored. In this case the id is valid for this launch only.
bool Mint() {
  std::error_code ignored;
  // The mark goes first. If the app stops after this step, the old id is still stored but
  // GetOrMint no longer accepts it.
  std::filesystem::remove(UnspentMark(), ignored);
  Preferences::Set(key, Keep(UuidV7::Create()));
  // The mark is made only after the new id has been saved, so it cannot vouch for the old one.
  if (Preferences::Save() && std::ofstream(UnspentMark())) return true;
  Preferences::Delete(key);
  return false;
}
}  // namespace

std::string PreferredIdStore::GetOrMint() {
  if (const std::string known = Cached(); !known.empty()) return known;
  if (IsElsewhere()) throw base::InvalidOperation(wrongThread);
  const std::string stored = Preferences::GetText(key);
  std::error_code ignored;
  if (UuidV7::IsCanonicalV7(stored) && std::filesystem::exists(UnspentMark(), ignored)) return Keep(stored);
  // The result can be ignored, because Mint fills the cache even if storing fails.
  Mint();
  return Cached();
}
std::string PreferredIdStore::Cached() {
  const std::lock_guard lock(mutex);
  return cached;
}
void PreferredIdStore::Rotate(const std::string& after) {
  if (IsElsewhere()) return TellWrongThread(after);
  if (Mint()) return;
  NakamaLogger::Auth().Warn(
      "Could not store a new preferred id after {}: storage is full ({}). The new id is used for this launch only, and "
      "the next launch mints another.",
      after, "the preferences cannot be written");
}
void PreferredIdStore::RetireIfOwnedBy(const std::string& userId, const std::string& after) {
  if (userId.empty()) return;
  // With a cached id, GetOrMint returns before its thread check, so the comparison below also
  // works on other threads.
  if (IsElsewhere() && Cached().empty()) return TellWrongThread(after);
  if (base::IsSameInAnyCase(userId, GetOrMint())) Rotate(after);
}
bool PreferredIdStore::IsHeldIdOf(const std::string& userId) {
  return !userId.empty() && base::IsSameInAnyCase(userId, Cached());
}
// Empties only the cache. The next GetOrMint looks at the preferences and the mark again.
void PreferredIdStore::Forget() { Keep(""); }

}  // namespace server
