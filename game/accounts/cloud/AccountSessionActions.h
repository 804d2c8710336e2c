#pragma once
#include "base/SharedTask.h"

namespace game {

enum class SignOutOutcome { SignedOut = 0, PushFailed = 1, SignOutFailed = 2, NotAvailable = 3 };

// How the player leaves his account on this device: with everything that he has reached safe in the cloud.
class AccountSessionActions {
 public:
  static bool CanSignOut();
  static base::SharedTask<SignOutOutcome> SignOutAsync();  // after PushFailed he is still signed in
  // The same when the account is not his: what is on this device was never in it, and stays here. False when he could
  // not leave.
  static base::SharedTask<bool> LeaveStrangersAccountAsync();
  // After either of them: he plays on with an account that only this device leads to.
  static base::SharedTask<> StartGuestSession();
};

}  // namespace game
