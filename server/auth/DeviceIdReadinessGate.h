#pragma once
#include <memory>

#include "base/Errors.h"
#include "sdk/identity/IIdentityService.h"
#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

// Thrown if the ids of this device cannot be read yet. The device must not sign in with another id then: it would lead
// the player to a new account.
struct DeviceIdNotReadableException : base::InvalidOperation {
  using InvalidOperation::InvalidOperation;
};
struct StickyIdStoreNotReadyException : DeviceIdNotReadableException {
  using DeviceIdNotReadableException::DeviceIdNotReadableException;
};

// Waits until the id with which this device signs in can be read. Main thread only.
class DeviceIdReadinessGate : public std::enable_shared_from_this<DeviceIdReadinessGate> {
 public:
  static constexpr std::int64_t StickyIdReadyTimeoutMs = 10000;
  DeviceIdReadinessGate(std::shared_ptr<const NakamaSettingsAsset> settings,
                        std::shared_ptr<sdk::IIdentityService> identityService,
                        std::int64_t timeoutMs = StickyIdReadyTimeoutMs);

  // Await EnsureStoreReadableAsync first: it ends when the storage of the sticky id can be read, and returns the
  // milliseconds that this took. Pass them to EnsureDeviceIdReadableAsync, which ends when NakamaDeviceId returns an
  // id. Both share a time limit, after which they throw one of the exceptions above.
  base::SharedTask<std::int64_t> EnsureStoreReadableAsync(base::CancellationToken token);
  base::SharedTask<> EnsureDeviceIdReadableAsync(std::int64_t storeWaitMs, base::CancellationToken token);
  bool HasDeviceId() const;

 private:
  const std::shared_ptr<const NakamaSettingsAsset> settings_;
  const std::shared_ptr<sdk::IIdentityService> identityService_;
  const std::int64_t timeoutMs_;
};

}  // namespace server
