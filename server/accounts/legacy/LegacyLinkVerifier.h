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

  base::SharedTask<> FinishAsync(Token token);

 private:
  base::SharedTask<> LinkAndVerifyAsync(std::string deviceId, Token token);
  void ReportRejectedLink(const std::exception_ptr& failure, const std::string& deviceId, const Account& account);
  const LegacyMigrationContext& context_;
  LegacyMigratorSelection& selection_;
  StickyIdDeviceMigrator& builtIn_;
  LegacyMigrationRecord& record_;
};

}  // namespace server
