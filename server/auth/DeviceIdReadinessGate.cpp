#include "server/auth/DeviceIdReadinessGate.h"

#include <algorithm>

#include "base/Letters.h"
#include "base/Time.h"
#include "engine/platform/Preferences.h"
#include "server/core/NakamaDeviceId.h"
#include "server/core/NakamaLogger.h"

namespace server {
static constexpr std::int64_t patienceMs = 10000;
static constexpr std::int64_t pollMs = 250;

static std::int64_t MillisecondsSince(double start) {
  return static_cast<std::int64_t>((base::Uptime() - start) * 1000);
}

base::SharedTask<std::int64_t> DeviceIdReadinessGate::EnsureStoreReadableAsync(
    std::shared_ptr<const NakamaSettingsAsset> settings, std::shared_ptr<IIdentityService> identity,
    base::CancellationToken token) {
  if (!settings->useStickyId || identity->IsStickyIdReady()) co_return 0;
  const double start = base::Uptime();
  constexpr int seconds = patienceMs / 1000;
  NakamaLogger::Auth().Warn("Sticky id store not readable yet; waiting up to {} s before device authentication.",
                            seconds);
  const base::SharedTask<std::string> reading = identity->GetStickyIdAsync(seconds, token);
  co_await base::Settled(reading);
  token.ThrowIfCancelled();
  const bool isLate = reading.WasCancelled() || base::As<base::TimeoutError>(reading.Failure());
  if (isLate || base::IsBlank(reading.Result())) {
    NakamaLogger::Auth().Error(
        "Sticky id store still not readable after {} s; device authentication aborted for this launch. No id is minted "
        "while the store cannot be read.",
        seconds);
    throw StickyIdStoreNotReadyException(
        "Sticky id store not readable; device authentication aborted. Retry on the next launch.");
  }
  co_return MillisecondsSince(start);
}

base::SharedTask<> DeviceIdReadinessGate::EnsureDeviceIdReadableAsync(
    std::shared_ptr<const NakamaSettingsAsset> settings, std::shared_ptr<IIdentityService> identity,
    std::int64_t storeWaitMs, base::CancellationToken token) {
  const auto isReadable = [&] { return !NakamaDeviceId::Get(*settings, *identity).empty(); };
  if (!settings->useStickyId || isReadable()) co_return;
  const std::int64_t limit = std::max(pollMs, patienceMs - storeWaitMs);
  NakamaLogger::Auth().Warn(
      "Device id (NakamaDeviceId) not readable yet although the sticky id store is; waiting up to {} ms before device "
      "authentication.",
      limit);
  for (const double start = base::Uptime(); !isReadable() && MillisecondsSince(start) < limit;) {
    co_await base::Delay(pollMs, token);
  }
  if (isReadable()) co_return;
  NakamaLogger::Auth().Error(
      "Device id (NakamaDeviceId) still not readable after {} ms although the sticky id store is; device "
      "authentication aborted for this launch. No id is minted.",
      limit);
  throw DeviceIdNotReadableException(
      "Device id not readable; device authentication aborted. Retry on the next launch.");
}

void DeviceIdReadinessGate::NoteLaunch(bool usesStickyId, bool hasStoredSession) {
  constexpr const char* key = "nakama.device_id_mode";
  const std::string stored = engine::Preferences::GetText(key), mode = usesStickyId ? "sticky" : "non_sticky";
  if (stored == mode) return;
  if (hasStoredSession && !stored.empty()) {
    NakamaLogger::Auth().Warn(
        "UseStickyId changed on this install ({} -> {}) while it has an account. Once its session is rejected, device "
        "auth uses the other id and the player lands on a new guest account. Do not change UseStickyId after launch.",
        stored, mode);
  }
  engine::Preferences::Set(key, mode);
}

}  // namespace server
