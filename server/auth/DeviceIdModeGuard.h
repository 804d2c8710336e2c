#pragma once

namespace server {

// Logs a warning if the settings choose another kind of device id than at the last launch, and the device has a session
// of an account: the next sign-in without this session would create a new account. Call NoteLaunch on the main thread,
// before the device signs in.
class DeviceIdModeGuard {
 public:
  static void NoteLaunch(bool useStickyId, bool hasStoredSession);
};

}  // namespace server
