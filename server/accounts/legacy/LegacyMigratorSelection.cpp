#include "server/accounts/legacy/LegacyMigratorSelection.h"

#include <algorithm>

#include "base/Letters.h"
#include "server/accounts/ExtensionLookup.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {

static std::string NameOf(const ILegacyDeviceMigrator& migrator) { return base::TypeName(typeid(migrator)); }

const std::vector<LegacyMigratorSelection::MigratorRef>& LegacyMigratorSelection::All() {
  if (!all_.empty()) return all_;
  all_.push_back(builtIn_);
  MigratorRef ofTheGame;
  std::string problem;
  const auto lookup = LegacyDeviceMigratorLocator::TryGet(settings_.get(), ofTheGame, problem);
  if (ofTheGame) all_.push_back(std::move(ofTheGame));
  if (lookup == LegacyDeviceMigratorLookup::LoadFailed) {
    NakamaLogger::Auth().Error(
        "Configured legacy device migrator could not be loaded: {} Only the built-in sticky-id transition will run; "
        "returning players of the previous stack will authenticate onto a new account.",
        problem);
  }
  return all_;
}

void LegacyMigratorSelection::LogFailure(const char* text, const MigratorRef& migrator) const {
  const std::string message = base::Format(text, NameOf(*migrator));
  if (logged_.insert(message).second) NakamaLogger::Auth().Exception(std::current_exception(), message);
}

bool LegacyMigratorSelection::IsComplete(const MigratorRef& migrator) const {
  try {
    return migrator->IsMigrationComplete();
  } catch (...) {
    const char* text =
        IsAlone()
            ? "Legacy device migrator '{}' threw reading IsMigrationComplete; treating this device as not migrated."
            : "Legacy device migrator '{}' threw reading IsMigrationComplete; treating it as not migrated.";
    LogFailure(text, migrator);
    return false;
  }
}

std::string LegacyMigratorSelection::PendingIdOf(const MigratorRef& migrator) const {
  try {
    const std::string id = migrator->IsMigrationComplete() ? "" : migrator->GetLegacyDeviceId();
    return base::IsBlank(id) ? "" : id;
  } catch (...) {
    const char* text = IsAlone() ? "Legacy device migrator '{}' threw while reading the legacy device id; treating "
                                   "this device as having none."
                                 : "Legacy device migrator '{}' threw while resolving its legacy device id; skipping "
                                   "it for this attempt.";
    LogFailure(text, migrator);
    return "";
  }
}

const std::string& LegacyMigratorSelection::LegacyDeviceId() {
  if (!legacyDeviceId_.empty()) return legacyDeviceId_;
  for (const MigratorRef& migrator : All()) {
    legacyDeviceId_ = PendingIdOf(migrator);
    if (legacyDeviceId_.empty()) continue;
    active_ = migrator;
    break;
  }
  return legacyDeviceId_;
}

bool LegacyMigratorSelection::IsMigrationComplete() {
  return active_ ? IsComplete(active_)
                 : std::ranges::all_of(All(), [this](const MigratorRef& one) { return IsComplete(one); });
}

ILegacyDeviceMigrator& LegacyMigratorSelection::Migrator() {
  if (active_) return *active_;
  return *builtIn_;
}

}  // namespace server
