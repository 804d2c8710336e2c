/*
 * Reads one profile from a JSON file and deletes that file on request. TryReadAsync and
 * DeleteAsync both take the only slot of io_, so within one store they do not touch the file at
 * the same time. Their errors are logged and not passed on: a failed read looks to the caller like
 * a missing profile.
 */
#include "server/profiles/OwnPlayerProfileFileStore.h"

#include "base/Errors.h"
#include "base/Letters.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/PersistenceRoots.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
namespace {
std::string Path() { return sdk::PersistenceRoots::Primary() + "/PlayerProfile/own.dat"; }

// Returns the JSON of an object's member, in any letter case. Empty if it is missing or null.
std::string Member(const std::string& json, std::string_view name) {
  for (const auto& [key, value] : base::JsonMembers(json)) {
    if (base::IsSameInAnyCase(key, name) && value != "null") return value;
  }
  return "";
}

// Missing or null fields keep their defaults, for example Points stays 0. A value that cannot be
// written to its field rejects the whole profile, and so does an empty Id.
std::optional<PlayerData> Parse(const std::string& json) {
  // Compares JSON text, so a missing version, which gives "", is rejected like a different one.
  if (Member(json, "SchemaVersion") != "1") return std::nullopt;
  const std::string profile = Member(json, "Profile");
  PlayerData data;
  for (const auto& field : PlayerData::Fields().fields) {
    const std::string value = Member(profile, field.name);
    if (!value.empty() && !base::WriteMember(data, field.name, value)) return std::nullopt;
  }
  return data.Id.empty() ? std::nullopt : std::optional(data);
}
}  // namespace

base::FreeTask<std::optional<PlayerData>> OwnPlayerProfileFileStore::TryReadAsync() {
  co_await base::Delay(0);  // reading files is slow for the main thread
  co_await io_.Enter();
  std::optional<PlayerData> profile;
  try {
    if (fileSystem_->ExistsWithRecovery(Path())) {
      profile = Parse(co_await fileSystem_->ReadWithRecoveryAsync(Path()));
    }
  } catch (...) {
    NakamaLogger::PlayerProfile().Warn("Could not read the persisted own player profile: {}",
                                       base::Describe(std::current_exception()));
  }
  // Also reached after a caught error. Without it, the next read or deletion would wait for the
  // slot forever.
  io_.Leave();
  co_return profile;
}

void OwnPlayerProfileFileStore::Delete() { sdk::Forget(DeleteAsync()); }

base::FreeTask<> OwnPlayerProfileFileStore::DeleteAsync() {
  co_await base::Delay(0);
  co_await io_.Enter();
  try {
    fileSystem_->DeleteIfExists(Path());
  } catch (...) {
    NakamaLogger::PlayerProfile().Warn("Could not delete the persisted own player profile: {}",
                                       base::Describe(std::current_exception()));
  }
  io_.Leave();
}

}  // namespace server
