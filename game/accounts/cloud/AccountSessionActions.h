#pragma once
#include "base/SharedTask.h"

namespace game {

enum class SignOutOutcome { SignedOut = 0, PushFailed = 1, SignOutFailed = 2, NotAvailable = 3 };

// Signs the player out of the account on this device, once all progress is safe in the cloud. If another player had the
// device before, as a guest or signed in, that player's progress comes back. Otherwise the local progress stays.
class AccountSessionActions {
 public:
  static bool CanSignOut();
  static base::SharedTask<SignOutOutcome> SignOutAsync();  // after PushFailed, the player is still signed in
  // Signs out of an account that belongs to another person. The local progress was never in that account, and stays
  // here. Returns false if the player is still signed in.
  static base::SharedTask<bool> LeaveStrangersAccountAsync();
  // Gives the device back to the resident, see DevicePlayers, if the resident waits. Call it when the current player's
  // account no longer exists.
  static void ReturnToResident();
  // Call it after a sign-out: the player goes on with an account that only this device leads to.
  static base::SharedTask<> StartGuestSession();
};

}  // namespace game
