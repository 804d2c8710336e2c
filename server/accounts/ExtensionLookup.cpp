#include "server/accounts/ExtensionLookup.h"

#include "server/core/settings/NakamaSettings.h"

namespace server {

template <class Extension>
static ExtensionLookup Find(const NakamaSettingsAsset* settings, std::string NakamaSettingsAsset::* className,
                            const char* unregistered, std::shared_ptr<Extension>& extension,
                            std::string& errorMessage) {
  errorMessage.clear();
  extension = ExtensionSlot<Extension>::Registered();
  if (extension) return ExtensionLookup::Found;
  const auto ofTheBuild = settings ? nullptr : NakamaSettings::Load();
  if (!settings) settings = ofTheBuild.get();
  if (!settings || (settings->*className).empty()) return ExtensionLookup::NotConfigured;
  errorMessage = base::Format(unregistered, settings->*className);
  return ExtensionLookup::LoadFailed;
}

AccountConflictResolverLookup AccountConflictResolverProvider::TryGet(
    const NakamaSettingsAsset* settings, std::shared_ptr<IAccountConflictResolver>& resolver,
    std::string& errorMessage) {
  return Find(settings, &NakamaSettingsAsset::accountConflictResolverClass,
              "AccountConflictResolverClass '{}' is set but no resolver was registered for the player build. Call "
              "AccountConflictResolverRegistry::Register at the start of the game, before any account call.",
              resolver, errorMessage);
}

PlatformAccountChangeResolverLookup PlatformAccountChangeResolverProvider::TryGet(
    const NakamaSettingsAsset* settings, std::shared_ptr<IPlatformAccountChangeResolver>& resolver,
    std::string& errorMessage) {
  return Find(settings, &NakamaSettingsAsset::platformAccountChangeResolverClass,
              "PlatformAccountChangeResolverClass '{}' is set but no resolver was registered for the player build. "
              "Register it with PlatformAccountChangeResolverRegistry before the packages start.",
              resolver, errorMessage);
}

LegacyDeviceMigratorLookup LegacyDeviceMigratorLocator::TryGet(const NakamaSettingsAsset* settings,
                                                               std::shared_ptr<ILegacyDeviceMigrator>& migrator,
                                                               std::string& errorMessage) {
  return Find(settings, &NakamaSettingsAsset::legacyDeviceMigratorClass,
              "LegacyDeviceMigratorClass '{}' is set but no migrator was registered for the player build. Register it "
              "with LegacyDeviceMigratorRegistry before the packages start.",
              migrator, errorMessage);
}

}  // namespace server
