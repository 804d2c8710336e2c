#pragma once
#include "base/SharedTask.h"

namespace game {

enum class SignOutOutcome { SignedOut = 0, PushFailed = 1, SignOutFailed = 2, NotAvailable = 3 };

// How the player leaves the account on this device: with all progress safe in the cloud. Whoever has played here
// without an account, or was signed in before, finds the own progress again; otherwise the player's stays.
class AccountSessionActions {
 public:
  static bool CanSignOut();
  static base::SharedTask<SignOutOutcome> SignOutAsync();  // after PushFailed the player is still signed in
  // The same when the account is somebody else's: what is on this device was never in it, and stays here. False when
  // the player is still signed in.
  static base::SharedTask<bool> LeaveStrangersAccountAsync();
  // Gives the device back to the resident, if another player waits there as that. Called when the account of the
  // present player no longer exists.
  static void ReturnToResident();
  // After either of them: the player goes on with an account that only this device leads to.
  static base::SharedTask<> StartGuestSession();
};

}  // namespace game
