#pragma once
#include "server/accounts/legacy/LegacyMigrationContext.h"

namespace server {

// Once an account can be reached by today's id of the device, the old one is taken off it, so that nobody gets in by it
// any more. Tried again on later launches, five times at most when the server will not. Main thread.
class LegacyStickyIdUnlinker {
 public:
  using Token = base::CancellationToken;
  explicit LegacyStickyIdUnlinker(const LegacyMigrationContext& context);

  // That account was reached by an old id, which is to be taken off it.
  void NotePending(const std::string& legacyDeviceId, const std::string& migratedUserId) const;
  static bool IsPending();

  base::SharedTask<> EnsureUnlinkedAsync(Token token);  // fails only when it is given up

  // ---- what follows when the signed-in account does not have the old id, or keeps it ----
  static void HandleLegacyIdAbsent(const std::string& pending, const std::string& ambientUserId);
  static void HandleUnlinkRejected(const std::string& pending, const UnlinkDeviceResult& answer,
                                   const std::string& ambientUserId);

 private:
  base::SharedTask<> UnlinkAsync(std::shared_ptr<IAccountClient> client, std::string pending, Token token);
  const LegacyMigrationContext& context_;
};

}  // namespace server
