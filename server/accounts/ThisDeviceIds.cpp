/*
 * Gathers the ids into one set, so that equal ones count once and blank ones are removed in a
 * single pass at the end. Besides the current id and those kept by the legacy helpers, it asks the
 * registered migrator, if there is one.
 */
#include "server/accounts/ThisDeviceIds.h"

#include "base/Errors.h"
#include "base/Letters.h"
#include "server/accounts/legacy/MigratedGameLegacyDeviceId.h"
#include "server/accounts/legacy/StickyIdDeviceMigrator.h"
#include "server/core/session/LegacyMigration.h"
#include "server/core/session/NakamaDeviceId.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {

std::set<std::string> ThisDeviceIds::Collect(sdk::IIdentityService& identity, const NakamaSettingsAsset& settings) {
  std::set<std::string> ids{NakamaDeviceId::Get(settings, identity), NakamaDeviceId::GetLegacy(settings, identity),
                            StickyIdDeviceMigrator::PendingUnlink(), StickyIdDeviceMigrator::AbandonedUnlink(),
                            MigratedGameLegacyDeviceId::Value()};
  if (const auto migrator = LegacyDeviceMigratorRegistry::Registered()) {
    // The migrator may throw, and this must not lose the ids already collected. So the failure is
    // logged, and the set is returned without its id.
    try {
      ids.insert(migrator->GetLegacyDeviceId());
    } catch (...) {
      NakamaLogger::Auth().Warn(
          "The game legacy migrator threw reading its device id; it is not counted as this device ({}).",
          base::MessageOf(std::current_exception()));
    }
  }
  std::erase_if(ids, base::IsBlank);  // a blank text is no id
  return ids;
}

}  // namespace server
