#pragma once
#include "base/SharedTask.h"

namespace game {

enum class AccountSignOutOutcome { SignedOut = 0, Failed = 1, NotAvailable = 2 };

// Signs the player out on this device. When the player asks for it, use AccountSessionActions, which saves the progress
// first.
class AccountSignOut {
 public:
  static bool CanSignOut();  // a player is signed in
  static base::SharedTask<AccountSignOutOutcome> SignOutAsync(base::CancellationToken token = {});
  static bool WasRefusedToGuest();  // the last sign-out was refused: the player has no login to come back with
};

}  // namespace game
