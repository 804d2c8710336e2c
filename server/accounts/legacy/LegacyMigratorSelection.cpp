#include "server/accounts/legacy/LegacyMigratorSelection.h"

#include <algorithm>

#include "server/core/NakamaLogger.h"

namespace server {

static std::string NameOf(const ILegacyDeviceMigrator& migrator) { return base::TypeName(typeid(migrator)); }

const std::vector<LegacyMigratorSelection::MigratorRef>& LegacyMigratorSelection::All() {
  if (!all_.empty()) return all_;
  all_.push_back(builtIn_);
  if (auto ofTheGame = LegacyDeviceMigratorRegistry::Registered()) {
    all_.push_back(std::move(ofTheGame));
  } else if (const std::string& name = settings_->legacyDeviceMigratorClass; !name.empty()) {
    NakamaLogger::Auth().Error(
        "Configured legacy device migrator could not be loaded: LegacyDeviceMigratorClass '{}' is set but no migrator "
        "was registered for the player build. Register it with LegacyDeviceMigratorRegistry before the packages start. "
        "Only the built-in sticky-id transition will run; returning players of the previous stack will authenticate "
        "onto a new account.",
        name);
  }
  return all_;
}

bool LegacyMigratorSelection::IsComplete(const MigratorRef& migrator) {
  try {
    return migrator->IsMigrationComplete();
  } catch (...) {
    NakamaLogger::Auth().Exception(
        std::current_exception(),
        base::Format("Legacy device migrator '{}' threw reading IsMigrationComplete; treating it as not migrated.",
                     NameOf(*migrator)));
    return false;
  }
}

std::string LegacyMigratorSelection::IdOf(const MigratorRef& migrator) {
  try {
    return migrator->GetLegacyDeviceId();
  } catch (...) {
    NakamaLogger::Auth().Exception(
        std::current_exception(),
        base::Format(
            "Legacy device migrator '{}' threw while resolving its legacy device id; skipping it for this attempt.",
            NameOf(*migrator)));
    return "";
  }
}

const std::string& LegacyMigratorSelection::LegacyDeviceId() {
  if (legacyDeviceId_) return *legacyDeviceId_;
  legacyDeviceId_.emplace();
  for (const MigratorRef& migrator : All()) {
    if (IsComplete(migrator)) continue;
    legacyDeviceId_ = IdOf(migrator);
    if (legacyDeviceId_->empty()) continue;
    active_ = migrator;
    break;
  }
  return *legacyDeviceId_;
}

bool LegacyMigratorSelection::IsMigrationComplete() {
  return active_ ? IsComplete(active_) : std::ranges::all_of(All(), IsComplete);
}

ILegacyDeviceMigrator& LegacyMigratorSelection::Migrator() {
  if (active_) return *active_;
  return *builtIn_;
}

}  // namespace server
