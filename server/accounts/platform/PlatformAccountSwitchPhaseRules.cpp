/*
 * Looks up how long each kind of other work waits in each phase of a switch, and tells which
 * waiters must hold the device-auth block.
 */
#include "server/accounts/platform/PlatformAccountSwitchPhaseRules.h"

namespace server {

PlatformAccountSwitchWait PlatformAccountSwitchPhaseRules::RuleFor(PlatformAccountSwitchPhase phase,
                                                                   PlatformAccountSwitchWaiter waiter) {
  using enum PlatformAccountSwitchWait;
  // Rows are phases and columns are waiters, indexed by enum value: Announcing and Deletion read
  // rules[3][1], WaitOneBudgetThenRefuse. PlatformAccountSwitchIdleGate codes the DeviceId wait
  // itself, so change both together.
  constexpr PlatformAccountSwitchWait rules[4][4] = {
      // Logout, Deletion, LogoutCheck, AccountCall
      {Proceed, Proceed, Proceed, Proceed},
      {WaitOneBudgetThenProceed, WaitOneBudgetThenProceed, WaitOneBudgetThenProceed, WaitOneBudgetThenRefuse},
      {WaitWithoutBudget, WaitWithoutBudget, WaitWithoutBudget, WaitWithoutBudget},
      {WaitOneBudgetThenProceed, WaitOneBudgetThenRefuse, Proceed, WaitOneBudgetThenRefuse},
  };
  return rules[static_cast<int>(phase)][static_cast<int>(waiter)];
}

bool PlatformAccountSwitchPhaseRules::HoldsDeviceAuthBlock(PlatformAccountSwitchWaiter waiter) {
  return waiter == PlatformAccountSwitchWaiter::Logout || waiter == PlatformAccountSwitchWaiter::Deletion;
}

}  // namespace server
