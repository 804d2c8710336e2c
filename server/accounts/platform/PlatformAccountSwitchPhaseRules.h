#pragma once

namespace server {

// The phases of a PlatformAccountSwitch, in order.
enum class PlatformAccountSwitchPhase {
  Idle = 0,
  PreDevice = 1,   // begun, but the device's link to an account is untouched
  DeviceId = 2,    // links the device to the new account, whose session replaces the current one
  Announcing = 3,  // the game does not know the new player yet
};

// Other work on the account that may have to wait for the switch. Logout and Deletion end the session. They must block
// signing in by device before they call PlatformAccountSwitchIdleGate::AdmitAsync.
enum class PlatformAccountSwitchWaiter { Logout = 0, Deletion = 1, LogoutCheck = 2, AccountCall = 3 };

// How long the other work waits, and what it does then. The budget is the time limit of
// PlatformAccountSwitchIdleGate::AdmitAsync.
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
