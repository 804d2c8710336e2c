#pragma once
#include "server/accounts/legacy/LegacyMigrationContext.h"

namespace server {

// Removes the old device id from an account that the current id leads to, so that the old id opens it no longer. Tries
// again at each sign-in. Gives up after five launches in which the server refused or another account was signed in. A
// launch counts once, however often the player signs in; each launch has an unlinker of its own. Main thread.
class LegacyStickyIdUnlinker {
 public:
  using Token = base::CancellationToken;
  explicit LegacyStickyIdUnlinker(const LegacyMigrationContext& context);

  // Call it when this account was reached by an old id, which must be removed from it.
  void NotePending(const std::string& legacyDeviceId, const std::string& migratedUserId) const;
  static bool IsPending();

  base::SharedTask<> EnsureUnlinkedAsync(Token token);  // fails only if it is cancelled

  // ---- steps of EnsureUnlinkedAsync ----
  // HandleLegacyIdAbsent is called if the signed-in account does not have the old id, HandleUnlinkRejected if the
  // server has not removed the id. `pending` is the old id, `ambientUserId` the signed-in user.
  void HandleLegacyIdAbsent(const std::string& pending, const std::string& ambientUserId);
  void HandleUnlinkRejected(const std::string& pending, const UnlinkDeviceResult& answer,
                            const std::string& ambientUserId);

 private:
  base::SharedTask<> UnlinkAsync(std::shared_ptr<IAccountClient> client, std::string pending, Token token);
  int CountLaunch();  // returns the number of counted launches, with this one
  const LegacyMigrationContext& context_;
  bool isLaunchCounted_ = false;
};

}  // namespace server
