#pragma once
#include "server/accounts/legacy/LegacyAccountConflictMerger.h"

namespace server {

// Looks at the signed-in account and decides from the ids that lead to it how far the player has come. Main thread.
class LegacyAccountResolver {
 public:
  using Token = base::CancellationToken;
  LegacyAccountResolver(const LegacyMigrationContext& context, LegacyMigratorSelection& selection,
                        LegacyMigrationRecord& record)
      : context_(context), selection_(selection), record_(record), merger_(context, selection, record) {}

  // `isServerResolved`: the device has signed in with both of its ids.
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
