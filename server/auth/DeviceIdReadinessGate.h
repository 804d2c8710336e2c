#pragma once
#include <memory>

#include "base/Errors.h"
#include "sdk/identity/IIdentityService.h"
#include "server/core/NakamaSettingsAsset.h"

namespace server {

// The ids of this device cannot be read yet: another one would lead the player to a new account.
struct DeviceIdNotReadableException : base::InvalidOperation {
  using InvalidOperation::InvalidOperation;
};
struct StickyIdStoreNotReadyException : DeviceIdNotReadableException {
  using DeviceIdNotReadableException::DeviceIdNotReadableException;
};

// Waits until the id with which this device signs in can be read. It never makes one. Main thread.
class DeviceIdReadinessGate {
 public:
  // Gives the time that this took. Both throw one of the exceptions above when their patience ends.
  static base::SharedTask<std::int64_t> EnsureStoreReadableAsync(std::shared_ptr<const NakamaSettingsAsset> settings,
                                                                 std::shared_ptr<IIdentityService> identity,
                                                                 base::CancellationToken token);
  static base::SharedTask<> EnsureDeviceIdReadableAsync(std::shared_ptr<const NakamaSettingsAsset> settings,
                                                        std::shared_ptr<IIdentityService> identity,
                                                        std::int64_t storeWaitMs, base::CancellationToken token);

  // Warns when the settings choose another kind of id than at the last launch: it would lead to another account.
  static void NoteLaunch(bool usesStickyId, bool hasStoredSession);
};

}  // namespace server
