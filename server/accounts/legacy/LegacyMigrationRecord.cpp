#include "server/accounts/legacy/LegacyMigrationRecord.h"

#include "server/accounts/legacy/LegacyStickyIdUnlinker.h"
#include "server/accounts/legacy/MigratedGameLegacyDeviceId.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using Result = LegacyMigrationResult;

Result LegacyMigrationRecord::Write(Result result, std::string failureMessage, std::string migratedUserId) {
  if (result == Result::NotNeeded) return result;
  notes.Result = result;
  notes.LegacyDeviceId = selection_.LegacyDeviceId();
  notes.FailureMessage = std::move(failureMessage);
  if (result == Result::Migrated || result == Result::AlreadyMigrated) {
    isVerified_ = true;
    if (!selection_.IsBuiltInActive()) {
      MigratedGameLegacyDeviceId::Remember(notes.LegacyDeviceId);
    } else {
      LegacyStickyIdUnlinker(context_).NotePending(notes.LegacyDeviceId,
                                                   migratedUserId.empty() ? context_.server->UserId() : migratedUserId);
    }
  }
  lastAttempt_ = std::make_shared<const LegacyMigrationDiagnostics>(notes);
  ILegacyDeviceMigrator& migrator = selection_.Migrator();
  try {
    migrator.OnMigrationFinished(result);
  } catch (...) {
    NakamaLogger::Auth().Exception(std::current_exception(),
                                   base::Format("Legacy device migrator '{}' threw from OnMigrationFinished({}).",
                                                base::TypeName(typeid(migrator)), base::NameOf(result)));
  }
  return result;
}

Result LegacyMigrationRecord::Record(Result result, std::string failureMessage) {
  return Write(result, std::move(failureMessage), "");
}
Result LegacyMigrationRecord::Complete(Result result, const std::string& message, std::string migratedUserId) {
  NakamaLogger::Auth().Info(message);
  return Write(result, "", std::move(migratedUserId));
}

}  // namespace server
