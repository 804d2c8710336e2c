/*
 * Names the states, decisions and results around a change of the platform's account, each list in
 * the order of its enum's values. GoogleMigrationTrigger has no names.
 */
#include "server/core/session/PlatformAccount.h"

namespace server {
ENUM_NAMES(PlatformAccountStatus, Unknown, NotLinked, NoStoredId, Unchanged, Changed)
ENUM_NAMES(PlatformAccountChangeDecision, KeepCurrentAccount, SwitchToPlatformAccount, Defer)
ENUM_NAMES(PlatformAccountSwitchStatus, Switched, NotChanged, PlatformAccountChangedAgain, AuthenticationFailed,
           SessionChanged, RecordCorrected, DeviceUnlinkFailed, AccountCallInProgress)
ENUM_NAMES(GoogleMigrationStatus, NotNeeded, Migrated, Failed, Deferred, RefusedPlatformAccountSwitch)
}  // namespace server
