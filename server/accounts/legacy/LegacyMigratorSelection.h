#pragma once
#include <memory>
#include <string>
#include <vector>

#include "server/accounts/legacy/StickyIdDeviceMigrator.h"

namespace server {

// Who knows an id of an earlier release on this device: the built-in migrator, or else the game's own, if it has
// registered one. An id counts for the whole launch, but none may only mean that the device cannot tell it yet.
// Whatever a migrator throws is logged and counts as no answer.
class LegacyMigratorSelection {
 public:
  LegacyMigratorSelection(std::shared_ptr<const NakamaSettingsAsset> settings,
                          std::shared_ptr<StickyIdDeviceMigrator> builtIn)
      : settings_(std::move(settings)), builtIn_(std::move(builtIn)) {}

  const std::string& LegacyDeviceId();  // empty for none
  bool IsMigrationComplete();
  ILegacyDeviceMigrator& Migrator();  // who knew the id; the built-in one while nobody did
  bool IsBuiltInActive() { return All().size() == 1 || active_ == builtIn_; }  // false while neither has known one

 private:
  using MigratorRef = std::shared_ptr<ILegacyDeviceMigrator>;
  const std::vector<MigratorRef>& All();
  bool IsComplete(const MigratorRef& migrator) const;
  std::string PendingIdOf(const MigratorRef& migrator) const;  // empty when it has nobody to lead over
  bool IsAlone() const { return all_.size() == 1; }

  const std::shared_ptr<const NakamaSettingsAsset> settings_;
  const std::shared_ptr<StickyIdDeviceMigrator> builtIn_;
  std::vector<MigratorRef> all_;
  MigratorRef active_;
  std::string legacyDeviceId_;
};

}  // namespace server
