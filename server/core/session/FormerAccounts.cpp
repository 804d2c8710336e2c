/*
 * Keeps one preference per vanished account: the id it was merged into, or an empty text if it was
 * deleted.
 */
#include "server/core/session/FormerAccounts.h"

#include "engine/platform/Preferences.h"

namespace server {
using engine::Preferences;

static std::string KeyOf(const std::string& userId) { return "nakama.former_account." + userId; }

void FormerAccounts::SetMerged(const std::string& userId, const std::string& into) {
  if (userId.empty() || into.empty() || userId == into) return;
  Preferences::Delete(KeyOf(into));  // `into` exists, whatever was stored before; so the entries never form a circle
  Preferences::Set(KeyOf(userId), into);
}
void FormerAccounts::SetDeleted(const std::string& userId) {
  if (!userId.empty()) Preferences::Set(KeyOf(userId), std::string());
}

// Follows the entries to an id without one. With A merged into B and B into C, A leads to C; if C
// is then deleted, its empty entry ends the loop with an empty result.
std::string FormerAccounts::SuccessorOf(std::string userId) {
  while (!userId.empty() && Preferences::Has(KeyOf(userId))) userId = Preferences::GetText(KeyOf(userId));
  return userId;
}

}  // namespace server
