#pragma once
#include <memory>
#include <string>

#include "server/core/session/AccountConflict.h"
#include "server/core/session/LegacyMigration.h"
#include "server/core/session/PlatformAccount.h"
#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

// The classes below find the object through which the game takes part in a decision about accounts, for example which
// of two accounts stays. LoadFailed: the settings name a class, but the game has not registered it; `errorMessage` says
// what to do. If `settings` is null, the settings of the build count.
enum class ExtensionLookup { Found = 0, NotConfigured = 1, LoadFailed = 2 };
using AccountConflictResolverLookup = ExtensionLookup;
using PlatformAccountChangeResolverLookup = ExtensionLookup;
using LegacyDeviceMigratorLookup = ExtensionLookup;

class AccountConflictResolverProvider {
 public:
  static AccountConflictResolverLookup TryGet(const NakamaSettingsAsset* settings,
                                              std::shared_ptr<IAccountConflictResolver>& resolver,
                                              std::string& errorMessage);
};

class PlatformAccountChangeResolverProvider {
 public:
  static PlatformAccountChangeResolverLookup TryGet(const NakamaSettingsAsset* settings,
                                                    std::shared_ptr<IPlatformAccountChangeResolver>& resolver,
                                                    std::string& errorMessage);
};

class LegacyDeviceMigratorLocator {
 public:
  static LegacyDeviceMigratorLookup TryGet(const NakamaSettingsAsset* settings,
                                           std::shared_ptr<ILegacyDeviceMigrator>& migrator, std::string& errorMessage);
};

}  // namespace server
