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
                        std::shared_ptr<IIdentityService> identityService,
                        std::int64_t timeoutMs = StickyIdReadyTimeoutMs);

  // Wait for the store, then for the device id. They share a time limit, after which they throw one of the exceptions
  // above. EnsureStoreReadableAsync returns the milliseconds that it took; pass them to EnsureDeviceIdReadableAsync.
  base::SharedTask<std::int64_t> EnsureStoreReadableAsync(base::CancellationToken token);
  base::SharedTask<> EnsureDeviceIdReadableAsync(std::int64_t storeWaitMs, base::CancellationToken token);
  bool HasDeviceId() const;

 private:
  const std::shared_ptr<const NakamaSettingsAsset> settings_;
  const std::shared_ptr<IIdentityService> identityService_;
  const std::int64_t timeoutMs_;
};

}  // namespace server
