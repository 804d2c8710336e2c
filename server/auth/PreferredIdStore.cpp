#include "server/auth/PreferredIdStore.h"

#include <algorithm>
#include <chrono>
#include <mutex>

#include "base/Errors.h"
#include "base/Letters.h"
#include "base/Text.h"
#include "engine/platform/Preferences.h"
#include "sdk/core/Crypto.h"

namespace server {
using engine::Preferences;

// ---- ids ----

std::string UuidV7::Create() {
  std::array<std::uint8_t, 10> random{};
  const std::string bytes = sdk::Crypto::RandomBytes(random.size());
  std::ranges::copy(bytes, random.begin());
  using namespace std::chrono;
  const auto now = duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
  return Create(std::clamp<std::int64_t>(now, 0, (std::int64_t{1} << 48) - 1), random);
}

std::string UuidV7::Create(std::int64_t unixTimeMs, std::array<std::uint8_t, 10> random) {
  if (unixTimeMs < 0 || unixTimeMs >> 48 != 0) {
    throw base::ArgumentRangeError("Must fit in 48 bits", "unixTimeMs", std::to_string(unixTimeMs));
  }
  random[0] = static_cast<std::uint8_t>((random[0] & 0x0F) | 0x70);
  random[2] = static_cast<std::uint8_t>((random[2] & 0x3F) | 0x80);
  std::string text =
      base::Format("{:012x}", unixTimeMs) + sdk::Crypto::ToHex(std::string(random.begin(), random.end()));
  for (const std::size_t place : {20u, 16u, 12u, 8u}) text.insert(place, "-");
  return text;
}

bool UuidV7::IsCanonicalV7(const std::string& value) {
  constexpr std::string_view pattern = "xxxxxxxx-xxxx-7xxx-vxxx-xxxxxxxxxxxx";
  return std::ranges::equal(value, pattern, [](char letter, char expected) {
    if (expected == 'x') return (letter >= '0' && letter <= '9') || (letter >= 'a' && letter <= 'f');
    if (expected == 'v') return letter == '8' || letter == '9' || letter == 'a' || letter == 'b';
    return letter == expected;
  });
}

// ---- the one that is proposed ----

namespace {
constexpr const char* key = "nakama.preferred_id";
std::mutex mutex;
std::string cached;

std::string Cached() {
  const std::lock_guard lock(mutex);
  return cached;
}
std::string Keep(const std::string& id) {
  const std::lock_guard lock(mutex);
  return cached = id;
}
}  // namespace

std::string PreferredIdStore::GetOrMint() {
  if (const std::string known = Cached(); !known.empty()) return known;
  const std::string stored = Preferences::GetText(key);
  if (UuidV7::IsCanonicalV7(stored)) return Keep(stored);
  Rotate();
  return Cached();
}
void PreferredIdStore::Rotate() { Preferences::Set(key, Keep(UuidV7::Create())); }
void PreferredIdStore::RetireIfOwnedBy(const std::string& userId) {
  if (!userId.empty() && base::IsSameInAnyCase(userId, GetOrMint())) Rotate();
}
bool PreferredIdStore::IsHeldIdOf(const std::string& userId) {
  return !userId.empty() && base::IsSameInAnyCase(userId, Cached());
}
void PreferredIdStore::Forget() { Keep(""); }

}  // namespace server
