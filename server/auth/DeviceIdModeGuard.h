#pragma once

namespace server {

// Warns if the settings choose another kind of device id than at the last launch, since that leads to another account.
// Call it on the main thread, once for each sign-in of the device.
class DeviceIdModeGuard {
 public:
  static void NoteLaunch(bool useStickyId, bool hasStoredSession);
};

}  // namespace server
