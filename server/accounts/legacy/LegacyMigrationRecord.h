#pragma once
#include "server/accounts/legacy/LegacyMigrationContext.h"
#include "server/accounts/legacy/LegacyMigratorSelection.h"

namespace server {

// Records how each attempt to migrate the account of an earlier release has ended, and notifies the migrator. Main
// thread.
class LegacyMigrationRecord {
 public:
  LegacyMigrationRecord(const LegacyMigrationContext& context, LegacyMigratorSelection& selection)
      : context_(context), selection_(selection) {}

  LegacyMigrationDiagnostics notes;  // filled while an attempt runs
  void BeginAttempt() { notes = {}; }
  // Call one of these at the end of an attempt. They return `result`, and do nothing for NotNeeded. Complete is for a
  // success: `message` goes to the log, and `migratedUserId` names the account if it is not the signed-in one.
  LegacyMigrationResult Record(LegacyMigrationResult result, std::string failureMessage = "");
  LegacyMigrationResult Complete(LegacyMigrationResult result, const std::string& message,
                                 std::string migratedUserId = "");

  // True after a successful attempt in this launch: the current device id now signs in to the account.
  bool IsVerified() const { return isVerified_; }
  // Null until the first attempt has ended.
  std::shared_ptr<const LegacyMigrationDiagnostics> LastAttempt() const { return lastAttempt_; }

 private:
  LegacyMigrationResult Write(LegacyMigrationResult result, std::string failureMessage, std::string migratedUserId);
  const LegacyMigrationContext& context_;
  LegacyMigratorSelection& selection_;
  bool isVerified_ = false;
  std::shared_ptr<const LegacyMigrationDiagnostics> lastAttempt_;
};

}  // namespace server
