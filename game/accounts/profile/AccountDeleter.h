#pragma once
#include <string>

#include "base/SharedTask.h"

namespace game {

enum class AccountDeleteOutcome { Deleted = 0, Unconfirmed = 1, Failed = 2, NotAvailable = 3 };

// Deletes the player's account on the server, and signs the player out.
class AccountDeleter {
 public:
  // Returns the account that the player means. Read it when the player asks for the deletion: the account may change
  // before the player has confirmed.
  static std::string RequestedUserId();
  // Deletes only the account. To delete the player's progress on this device as well, call EraseAsync instead.
  static base::SharedTask<AccountDeleteOutcome> DeleteAsync(std::string expectedUserId,
                                                            base::CancellationToken token = {});

  // Deletes the account with DeleteAsync. Returns true if the server has deleted it, or may have: the next start then
  // erases the player's progress on this device. The request is stored first: if the program ends in between,
  // FinishAsync does the rest.
  static base::SharedTask<bool> EraseAsync(std::string expectedUserId);
  // Finishes an interrupted deletion, or drops it if it is more than a day old. Call it after each sign-in.
  static base::SharedTask<> FinishAsync();
  // Drops an interrupted deletion. Call it when the player links or leaves an account. Otherwise FinishAsync would take
  // the new account as a sign that the old one was deleted, and would erase the progress.
  static void ForgetWish();

  // ---- for callers outside this game ----
  static bool CanDelete();
};

}  // namespace game
