#pragma once
#include <optional>
#include <string>

#include "base/Record.h"
#include "server/core/session/AccountConflict.h"

// Players of earlier releases signed in with another id of their device. These types belong to the migration that lets
// them keep their account.
namespace server {

enum class LegacyAccountConflictReason { DeviceIdOwnedByAnotherAccount = 0, LegacyAccountNotActive = 1 };
const base::EnumNames& NamesOf(LegacyAccountConflictReason);
enum class LegacyMigrationChoice { Abort = 0, KeepLegacyAccount = 1, KeepActiveAccount = 2 };
enum class LegacyMigrationResult {
  NotNeeded = 0,
  Migrated = 1,
  AlreadyMigrated = 2,
  Aborted = 3,
  Failed = 4,
  BlockedByDeviceIdOwner = 5,
};
const base::EnumNames& NamesOf(LegacyMigrationResult);

struct LegacyAccountConflict {
  AccountSide ActiveAccount, LegacyAccount;
  std::string ActiveAccountSessionToken, LegacyAccountSessionToken;
  std::string LegacyDeviceId, DeviceId;
  LegacyAccountConflictReason Reason = LegacyAccountConflictReason::DeviceIdOwnedByAnotherAccount;
};

struct LegacyMigrationDiagnostics {
  LegacyMigrationResult Result = LegacyMigrationResult::NotNeeded;
  std::string LegacyDeviceId = {}, DeviceId = {};
  std::optional<LegacyAccountConflictReason> ConflictReason = {};
  std::optional<LegacyMigrationChoice> Choice = {};
  std::string ActiveUserId = {}, LegacyUserId = {}, FailureMessage = {};
};

// Implemented by a game whose earlier releases stored an id of the device themselves. Returns that id, and decides
// which account stays if the old and the current id lead to two accounts.
class ILegacyDeviceMigrator {
 public:
  virtual ~ILegacyDeviceMigrator() = default;
  virtual bool IsMigrationComplete() const = 0;
  virtual std::string GetLegacyDeviceId() = 0;
  virtual base::SharedTask<LegacyMigrationChoice> ResolveConflictAsync(LegacyAccountConflict conflict,
                                                                       base::CancellationToken token) = 0;
  virtual void OnMigrationFinished(LegacyMigrationResult result) = 0;
};
using LegacyDeviceMigratorRegistry = ExtensionSlot<ILegacyDeviceMigrator>;

}  // namespace server
