/*
 * Names the conflict reasons and results of the migration, each list in the order of its values
 * from 0.
 */
#include "server/core/session/LegacyMigration.h"

#include "base/Record.h"

namespace server {
ENUM_NAMES(LegacyAccountConflictReason, DeviceIdOwnedByAnotherAccount, LegacyAccountNotActive)
ENUM_NAMES(LegacyMigrationResult, NotNeeded, Migrated, AlreadyMigrated, Aborted, Failed, BlockedByDeviceIdOwner)
}  // namespace server
