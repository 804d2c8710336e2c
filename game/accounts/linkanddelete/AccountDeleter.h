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

  // Deletes the account with DeleteAsync. If the server confirms this, requests that the next start erases the player's
  // progress on this device, and returns true: then restart the game. Otherwise returns false, the progress stays, and
  // the player can try again. The request is stored until the deletion succeeds or ForgetRequest is called.
  static base::SharedTask<bool> EraseAsync(std::string expectedUserId);
  // Returns true if EraseAsync was called for the current player's account, and did not succeed, for example because
  // the program ended too early. Then ask the player again, before you call EraseAsync.
  static base::SharedTask<bool> IsUnfinishedAsync();
  static bool IsRequested();  // a request of EraseAsync is stored, maybe for another account
  // Drops the stored request of EraseAsync. Call it when the player no longer wants the deletion, or links or leaves an
  // account. PendingLocalReset does the same when another player takes over the device.
  static void ForgetRequest();

  // ---- for callers outside this game ----
  static bool CanDelete();
};

}  // namespace game
