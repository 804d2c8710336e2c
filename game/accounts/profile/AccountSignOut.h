#pragma once
#include "base/SharedTask.h"

namespace game {

enum class AccountSignOutOutcome { SignedOut = 0, Failed = 1, NotAvailable = 2 };

// Signs the player out on this device. Players leave by AccountSessionActions, which saves their progress first.
class AccountSignOut {
 public:
  static bool CanSignOut();  // somebody is signed in
  static base::SharedTask<AccountSignOutOutcome> SignOutAsync(base::CancellationToken token = {});
  static bool WasRefusedToGuest();  // the last time: he has no login by which he could come back
};

}  // namespace game
