#pragma once
#include "server/accounts/legacy/LegacyAccountConflictMerger.h"

namespace server {

// Reads the signed-in account, and decides from its device ids which steps of the migration are left. Also merges the
// account with that of the old device id, if the game's own ILegacyDeviceMigrator asks for it. Main thread.
class LegacyAccountResolver {
 public:
  using Token = base::CancellationToken;
  LegacyAccountResolver(const LegacyMigrationContext& context, LegacyMigratorSelection& selection,
                        LegacyMigrationRecord& record)
      : context_(context), selection_(selection), record_(record), merger_(context, selection, record) {}

  // `isServerResolved`: at this sign-in, the device has named both its old and its current id.
  base::SharedTask<LegacyMigrationDecision> ResolveAsync(SessionRef session, bool isServerResolved, Token token);

 private:
  base::SharedTask<LegacyMigrationDecision> DecideAsync(SessionRef session, bool isServerResolved, Token token);
  base::SharedTask<LegacyMigrationDecision> ResolveAndMergeAsync(SessionRef session, Account activeAccount,
                                                                 LegacyAccountConflictReason reason, Token token);
  const LegacyMigrationContext& context_;
  LegacyMigratorSelection& selection_;
  LegacyMigrationRecord& record_;
  LegacyAccountConflictMerger merger_;
};

}  // namespace server
