#pragma once

namespace server {

// Where a change of this device to another platform account's player stands.
enum class PlatformAccountSwitchPhase {
  Idle = 0,
  PreDevice = 1,   // it has begun, and has not touched this device's link to an account
  DeviceId = 2,    // it moves the device and installs the new player
  Announcing = 3,  // the game has not heard of him yet
};

// What else one may want to do with the account meanwhile. The first two end the session: they have blocked signing in
// by device before they ask.
enum class PlatformAccountSwitchWaiter { Logout = 0, Deletion = 1, LogoutCheck = 2, AccountCall = 3 };

enum class PlatformAccountSwitchWait {
  Proceed = 0,
  WaitOneBudgetThenProceed = 1,
  WaitOneBudgetThenRefuse = 2,
  WaitWithoutBudget = 3,
};

class PlatformAccountSwitchPhaseRules {
 public:
  static PlatformAccountSwitchWait RuleFor(PlatformAccountSwitchPhase phase, PlatformAccountSwitchWaiter waiter);
  static bool HoldsDeviceAuthBlock(PlatformAccountSwitchWaiter waiter);
};

}  // namespace server
