#pragma once
#include <string>

#include "base/SharedTask.h"

namespace game {

enum class AccountDeleteOutcome { Deleted = 0, Unconfirmed = 1, Failed = 2, NotAvailable = 3 };

// Deletes the player's account on the server, and signs him out.
class AccountDeleter {
 public:
  // Whom the player means when he asks for it. Read it then: the account may change before he has confirmed.
  static std::string RequestedUserId();
  static base::SharedTask<AccountDeleteOutcome> DeleteAsync(std::string expectedUserId,
                                                            base::CancellationToken token = {});

  // Does so, and has the next start erase his progress on this device. The wish is noted first: when the program ends
  // on the way, FinishAsync does the rest. True when the account is gone.
  static base::SharedTask<bool> EraseAsync(std::string expectedUserId);
  // After each sign-in.
  static base::SharedTask<> FinishAsync();
  // For whoever links or leaves his account: he has decided otherwise, and another account does not mean any more that
  // his is gone.
  static void ForgetWish();

  // ---- for callers outside this game ----
  static bool CanDelete();
};

}  // namespace game
