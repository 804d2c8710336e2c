#pragma once
#include "server/accounts/legacy/LegacyMigrationRecord.h"

namespace server {

// How a sign-in continues after the migration has looked at the account.
struct LegacyMigrationDecision {
  SessionRef SurvivingSession = {};                  // the session to continue with; null: the current one
  bool ShouldFinish = false;                         // the current device id must still be linked to the account
  std::optional<LegacyMigrationResult> Result = {};  // set if the migration ends here

  static LegacyMigrationDecision Done(LegacyMigrationResult result) { return {.Result = result}; }
  static LegacyMigrationDecision Finish(SessionRef survivingSession) {
    return {.SurvivingSession = std::move(survivingSession), .ShouldFinish = true};
  }
};

struct LegacyDeviceAuthenticationTimeoutException : base::TimeoutError {
  explicit LegacyDeviceAuthenticationTimeoutException(std::exception_ptr cause)
      : TimeoutError("Legacy device authentication timed out.", std::move(cause)) {}
};

// Merges two accounts: the signed-in one, and another one to which an old id of this device leads. The game's own
// ILegacyDeviceMigrator has returned this id, and chooses which account stays. Main thread.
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
  // An empty account if it cannot be read.
  base::SharedTask<Account> TryGetAccountAsync(SessionRef session, Token token);
  struct Side {
    SessionRef session;
    std::string deviceId;  // a device id that leads to this account; empty if there is none
  };
  base::SharedTask<LegacyMigrationDecision> MergeInChosenDirectionAsync(LegacyMigrationChoice choice, Side active,
                                                                        Side legacy, Token token);
  base::SharedTask<bool> HasMergedAsync(Side from, SessionRef into, std::exception_ptr failure, Token token);
  const LegacyMigrationContext& context_;
  LegacyMigratorSelection& selection_;
  LegacyMigrationRecord& record_;
};

}  // namespace server
