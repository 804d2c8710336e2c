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
  using Client = std::shared_ptr<INakamaApiClient>;
  base::SharedTask<SessionRef> AuthenticateLegacyAsync(Client client, Token token);
  base::SharedTask<LegacyAccountConflict> BuildConflictAsync(SessionRef active, Account activeAccount,
                                                             SessionRef legacy, LegacyAccountConflictReason reason,
                                                             Token token);
  base::SharedTask<Account> TryGetAccountAsync(SessionRef session, Token token);  // empty when it cannot be read
  struct Side {
    SessionRef session;
    std::string deviceId;  // that leads to it; empty when none does
  };
  base::SharedTask<LegacyMigrationDecision> MergeInChosenDirectionAsync(LegacyMigrationChoice choice, Side active,
                                                                        Side legacy, Token token);
  base::SharedTask<bool> HasMergedAsync(Side from, SessionRef into, std::exception_ptr failure, Token token);
  const LegacyMigrationContext& context_;
  LegacyMigratorSelection& selection_;
  LegacyMigrationRecord& record_;
};

}  // namespace server
