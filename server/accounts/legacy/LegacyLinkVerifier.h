#pragma once
#include "server/accounts/legacy/LegacyMigrationRecord.h"

namespace server {

// Links the current id of the device to the player's account, and reads the account to verify it. Main thread.
class LegacyLinkVerifier {
 public:
  using Token = base::CancellationToken;
  LegacyLinkVerifier(const LegacyMigrationContext& context, LegacyMigratorSelection& selection,
                     StickyIdDeviceMigrator& builtIn, LegacyMigrationRecord& record)
      : context_(context), selection_(selection), builtIn_(builtIn), record_(record) {}

  // Fails only if it is cancelled.
  base::SharedTask<LegacyMigrationResult> FinishAsync(Token token);

  // ---- the steps of FinishAsync, for any id ----
  // LinkVerifyAndReportAsync also fails if the account cannot be read.
  base::SharedTask<LegacyMigrationResult> LinkVerifyAndReportAsync(std::shared_ptr<IAccountClient> client,
                                                                   std::string deviceId, Token token);
  LegacyMigrationResult ReportRejectedLink(const std::exception_ptr& linkFailure, const std::string& deviceId,
                                           const Account& verified);

 private:
  const LegacyMigrationContext& context_;
  LegacyMigratorSelection& selection_;
  StickyIdDeviceMigrator& builtIn_;
  LegacyMigrationRecord& record_;
};

}  // namespace server
