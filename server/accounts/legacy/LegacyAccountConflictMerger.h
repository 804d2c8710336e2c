#pragma once
#include "server/accounts/legacy/LegacyMigrationRecord.h"

namespace server {

// How a sign-in goes on after a look at the account.
struct LegacyMigrationDecision {
  SessionRef SurvivingSession = {};                  // the one to go on with; none for the present one
  bool ShouldFinish = false;                         // today's id is still to be linked to the account
  std::optional<LegacyMigrationResult> Result = {};  // when it is over instead

  static LegacyMigrationDecision Done(LegacyMigrationResult result) { return {.Result = result}; }
  static LegacyMigrationDecision Finish(SessionRef survivingSession) {
    return {.SurvivingSession = std::move(survivingSession), .ShouldFinish = true};
  }
};

struct LegacyDeviceAuthenticationTimeoutException : base::TimeoutError {
  explicit LegacyDeviceAuthenticationTimeoutException(std::exception_ptr cause)
      : TimeoutError("Legacy device authentication timed out.", std::move(cause)) {}
};

// The id that the game's own migrator knows leads to another account than the signed-in one: the migrator chooses which
// of the two stays, and the other one is merged into it. Main thread.
class LegacyAccountConflictMerger {
 public:
  using Token = base::CancellationToken;
  LegacyAccountConflictMerger(const LegacyMigrationContext& context, LegacyMigratorSelection& selection,
                              LegacyMigrationRecord& record)
      : context_(context), selection_(selection), record_(record) {}

  base::SharedTask<LegacyMigrationDecision> ResolveAsync(SessionRef active, Account activeAccount,
                                                         LegacyAccountConflictReason reason, Token token);

 private:
  base::SharedTask<SessionRef> SignInWithLegacyIdAsync(Token token);
  base::SharedTask<AccountSide> DescribeAsync(SessionRef legacy, Token token);
  base::SharedTask<LegacyMigrationDecision> MergeAsync(LegacyMigrationChoice choice, SessionRef active,
                                                       SessionRef legacy, Token token);
  const LegacyMigrationContext& context_;
  LegacyMigratorSelection& selection_;
  LegacyMigrationRecord& record_;
};

}  // namespace server
