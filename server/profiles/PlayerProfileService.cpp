#include "server/profiles/PlayerProfileService.h"

#include "base/Errors.h"
#include "base/Letters.h"
#include "base/Record.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/PersistenceRoots.h"
#include "server/core/NakamaLogger.h"

namespace server {
namespace {
std::string Path() { return sdk::PersistenceRoots::Primary() + "/PlayerProfile/own.dat"; }

// One member of an object, in whatever letter case; empty when there is none.
std::string Member(const std::string& json, std::string_view name) {
  for (const auto& [key, value] : base::JsonMembers(json)) {
    if (base::IsSameInAnyCase(key, name)) return value;
  }
  return "";
}

// Empty for what is no such file.
std::string OwnerOf(const std::string& json) {
  std::string owner;
  if (Member(json, "schemaversion") == "1") base::FromJsonValue(Member(Member(json, "profile"), "id"), owner);
  return owner;
}
}  // namespace

void PlayerProfileService::AcceptOwner(const std::string& userId) {
  if (files_ && !userId.empty()) sdk::Forget(DeleteUnlessOwnedByAsync(userId));
}
void PlayerProfileService::DropPersistedProfile() {
  if (files_) sdk::Forget(DeleteUnlessOwnedByAsync(""));
}

base::SharedTask<> PlayerProfileService::DeleteUnlessOwnedByAsync(std::string userId) {
  co_await base::Delay(0).Anywhere();  // files are no work for the main thread
  co_await file_.Enter().Anywhere();
  try {
    if (files_->ExistsWithRecovery(Path())) {
      const std::string owner = userId.empty() ? "" : OwnerOf(files_->ReadWithRecovery(Path()));
      if (userId.empty() || (!owner.empty() && owner != userId)) files_->Delete(Path());
    }
  } catch (...) {
    NakamaLogger::PlayerProfile().Warn("Could not look after the persisted own player profile: {}",
                                       base::MessageOf(std::current_exception()));
  }
  file_.Leave();
}

}  // namespace server
