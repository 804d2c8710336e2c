#include "server/auth/DeviceIdReadinessGate.h"

#include <algorithm>

#include "base/Letters.h"
#include "base/Time.h"
#include "server/core/session/NakamaDeviceId.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {

static std::int64_t MillisecondsSince(double start) {
  return static_cast<std::int64_t>((base::Uptime() - start) * 1000);
}

DeviceIdReadinessGate::DeviceIdReadinessGate(std::shared_ptr<const NakamaSettingsAsset> settings,
                                             std::shared_ptr<sdk::IIdentityService> identityService,
                                             std::int64_t timeoutMs)
    : settings_(base::Given(std::move(settings), "settings")),
      identityService_(base::Given(std::move(identityService), "identityService")),
      timeoutMs_(timeoutMs) {}

bool DeviceIdReadinessGate::HasDeviceId() const { return !NakamaDeviceId::Get(*settings_, *identityService_).empty(); }

base::SharedTask<std::int64_t> DeviceIdReadinessGate::EnsureStoreReadableAsync(base::CancellationToken token) {
  if (!settings_->useStickyId || identityService_->IsStickyIdReady()) co_return 0;
  const double start = base::Uptime();
  const int seconds = std::max(1, static_cast<int>((timeoutMs_ + 999) / 1000));
  NakamaLogger::Auth().Warn("Sticky id store not readable yet; waiting up to {} s before device authentication.",
                            seconds);
  const auto reading = co_await base::Settled(identityService_->GetStickyIdAsync(seconds, token));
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

base::SharedTask<> DeviceIdReadinessGate::EnsureDeviceIdReadableAsync(std::int64_t storeWaitMs,
                                                                      base::CancellationToken token) {
  constexpr std::int64_t pollMs = 250;
  if (!settings_->useStickyId || HasDeviceId()) co_return;
  const std::int64_t limit = std::max(pollMs, timeoutMs_ - storeWaitMs);
  NakamaLogger::Auth().Warn(
      "Device id (NakamaDeviceId) not readable yet although the sticky id store is; waiting up to {} ms before device "
      "authentication.",
      limit);
  for (const double start = base::Uptime(); !HasDeviceId() && MillisecondsSince(start) < limit;) {
    co_await base::Delay(pollMs, token);
  }
  if (HasDeviceId()) co_return;
  NakamaLogger::Auth().Error(
      "Device id (NakamaDeviceId) still not readable after {} ms although the sticky id store is; device "
      "authentication aborted for this launch. No id is minted.",
      limit);
  throw DeviceIdNotReadableException(
      "Device id not readable; device authentication aborted. Retry on the next launch.");
}

}  // namespace server
