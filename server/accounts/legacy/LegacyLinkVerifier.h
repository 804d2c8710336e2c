#pragma once
#include "server/accounts/legacy/LegacyMigrationRecord.h"

namespace server {

// Links today's id of the device to the player's account, and believes it only when the account says so. Main thread.
class LegacyLinkVerifier {
 public:
  using Token = base::CancellationToken;
  LegacyLinkVerifier(const LegacyMigrationContext& context, LegacyMigratorSelection& selection,
                     StickyIdDeviceMigrator& builtIn, LegacyMigrationRecord& record)
      : context_(context), selection_(selection), builtIn_(builtIn), record_(record) {}

  // Fails only when it is given up.
  base::SharedTask<LegacyMigrationResult> FinishAsync(Token token);

  // ---- its steps, for any id; the first also fails when the account cannot be read ----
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
