#pragma once
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "server/accounts/legacy/StickyIdDeviceMigrator.h"

namespace server {

// Chooses the migrator that knows an id of an earlier release for this device: the built-in one, or else the game's
// own, if one is registered. An id that was found counts for the whole launch. Until then each call asks the migrators
// again, since the device may not have told its id yet. Exceptions of a migrator are logged once, and count as
// no answer.
class LegacyMigratorSelection {
 public:
  LegacyMigratorSelection(std::shared_ptr<const NakamaSettingsAsset> settings,
                          std::shared_ptr<StickyIdDeviceMigrator> builtIn)
      : settings_(std::move(settings)), builtIn_(std::move(builtIn)) {}

  const std::string& LegacyDeviceId();  // empty if there is none
  bool IsMigrationComplete();
  ILegacyDeviceMigrator& Migrator();  // the migrator that knew the id; the built-in one if none did
  // False if there are two migrators and neither has known an id.
  bool IsBuiltInActive() { return All().size() == 1 || active_ == builtIn_; }

 private:
  using MigratorRef = std::shared_ptr<ILegacyDeviceMigrator>;
  const std::vector<MigratorRef>& All();
  bool IsComplete(const MigratorRef& migrator) const;
  std::string PendingIdOf(const MigratorRef& migrator) const;            // empty if there is nothing to migrate
  void LogFailure(const char* text, const MigratorRef& migrator) const;  // call it in a `catch`
  bool IsAlone() const { return all_.size() == 1; }

  const std::shared_ptr<const NakamaSettingsAsset> settings_;
  const std::shared_ptr<StickyIdDeviceMigrator> builtIn_;
  std::vector<MigratorRef> all_;
  MigratorRef active_;
  std::string legacyDeviceId_;
  mutable std::set<std::string> logged_;
};

}  // namespace server
