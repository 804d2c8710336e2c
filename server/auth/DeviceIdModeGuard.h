#pragma once

namespace server {

// Warns if the settings choose another kind of device id than at the last launch: it leads to another account. Main
// thread, once for each sign-in of the device.
class DeviceIdModeGuard {
 public:
  static void NoteLaunch(bool useStickyId, bool hasStoredSession);
};

}  // namespace server
