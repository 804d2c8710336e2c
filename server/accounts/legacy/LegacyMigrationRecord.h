#pragma once
#include "server/accounts/legacy/LegacyMigrationContext.h"
#include "server/accounts/legacy/LegacyMigratorSelection.h"

namespace server {

// What became of the attempts of this launch, and everything that follows from it. Main thread.
class LegacyMigrationRecord {
 public:
  LegacyMigrationRecord(const LegacyMigrationContext& context, LegacyMigratorSelection& selection)
      : context_(context), selection_(selection) {}

  LegacyMigrationDiagnostics notes;  // what is known of the running attempt
  void BeginAttempt() { notes = {}; }
  // The end of an attempt, unless there was nothing to do. Both answer the result; the second is for a success, with a
  // line for the log, and whose account it is when that is not the signed-in one.
  LegacyMigrationResult Record(LegacyMigrationResult result, std::string failureMessage = "");
  LegacyMigrationResult Complete(LegacyMigrationResult result, const std::string& message,
                                 std::string migratedUserId = "");

  bool IsVerified() const { return isVerified_; }  // the account can be reached by today's id
  std::shared_ptr<const LegacyMigrationDiagnostics> LastAttempt() const { return lastAttempt_; }  // none before one

 private:
  LegacyMigrationResult Write(LegacyMigrationResult result, std::string failureMessage, std::string migratedUserId);
  const LegacyMigrationContext& context_;
  LegacyMigratorSelection& selection_;
  bool isVerified_ = false;
  std::shared_ptr<const LegacyMigrationDiagnostics> lastAttempt_;
};

}  // namespace server
