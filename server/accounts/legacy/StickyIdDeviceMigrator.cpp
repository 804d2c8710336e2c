#include "server/accounts/legacy/StickyIdDeviceMigrator.h"

#include "engine/platform/Preferences.h"

namespace server {
using engine::Preferences;

static constexpr const char* pendingKey = "nakama.sticky_id.unlink_pending";
static constexpr const char* pendingUserKey = "nakama.sticky_id.unlink_pending_user";
static constexpr const char* attemptsKey = "nakama.sticky_id.unlink_pending_attempts";
static constexpr const char* abandonedKey = "nakama.sticky_id.unlink_abandoned";

std::string StickyIdDeviceMigrator::PendingUnlink() { return Preferences::GetText(pendingKey); }
std::string StickyIdDeviceMigrator::PendingUnlinkUser() { return Preferences::GetText(pendingUserKey); }
std::string StickyIdDeviceMigrator::AbandonedUnlink() { return Preferences::GetText(abandonedKey); }

bool StickyIdDeviceMigrator::ClearPendingUnlinkForDeletedAccount(const std::string& deletedUserId) {
  if (PendingUnlink().empty() || deletedUserId.empty() || PendingUnlinkUser() != deletedUserId) return false;
  for (const char* key : {pendingKey, pendingUserKey, attemptsKey}) Preferences::Delete(key);
  return true;
}

}  // namespace server
