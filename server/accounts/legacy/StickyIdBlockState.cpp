#include "server/accounts/legacy/StickyIdBlockState.h"

#include "engine/platform/Preferences.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using engine::Preferences;

static constexpr auto blockedFor = "nakama.sticky_id.blocked_for";
static constexpr auto armedUser = "nakama.sticky_id.armed_user";

bool StickyIdBlockState::IsPinned(const std::string& currentStickyId) {
  const std::string blocked = Preferences::GetText(blockedFor);
  return !blocked.empty() && blocked == currentStickyId;
}

void StickyIdBlockState::NoteArmed(const std::string& userId) {
  userId.empty() ? ClearArmedUser() : Preferences::Set(armedUser, userId);
}
std::string StickyIdBlockState::ArmedUser() { return Preferences::GetText(armedUser); }
void StickyIdBlockState::ClearBlock() { Preferences::Delete(blockedFor); }
void StickyIdBlockState::ClearArmedUser() { Preferences::Delete(armedUser); }

void StickyIdBlockState::Record(const std::string& currentStickyId, const std::string& blockedUserId) {
  if (currentStickyId.empty()) return;
  const std::string armed = ArmedUser();
  if (armed.empty() || blockedUserId.empty() || armed == blockedUserId) {
    NakamaLogger::Auth().Info(
        "Sticky-id transition blocked: another account owns the current sticky id. Later sign-ins without a session go "
        "back through the legacy sticky id until the accounts are resolved.");
    return Preferences::Set(blockedFor, currentStickyId);
  }
  NakamaLogger::Auth().Info(
      "Sticky-id transition blocked on account '{}', not the one this install was on when the transition started "
      "('{}'): {}",
      blockedUserId, armed,
      IsPinned(currentStickyId)
          ? "kept the earlier pin on that account."
          : "not pinned, so a sign-in without a session can still reach the account that owns the current sticky id "
            "once the server supports previous_device_id.");
}

}  // namespace server
