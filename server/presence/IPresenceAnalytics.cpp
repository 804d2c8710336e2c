/*
 * Names the analytics enums, shields presence from exceptions thrown while reporting, and provides
 * a shared receiver that ignores reports.
 */
#include "server/presence/IPresenceAnalytics.h"

#include "server/core/tracking/NakamaLogger.h"

namespace server {
ENUM_NAMES(PresenceTransport, None, Heartbeat, Stream, HeartbeatFallback)
ENUM_NAMES(PresenceDropReason, Closed, Error, Watchdog, AckTimeout)

void TellPresenceAnalytics(const std::function<void()>& tell) {
  try {
    tell();
  } catch (...) {
    NakamaLogger::Presence().Exception(std::current_exception(), "Presence analytics threw");
  }
}

const std::shared_ptr<IPresenceAnalytics>& NoPresenceAnalytics::Instance() {
  // Created at the first call, which C++ makes thread-safe, and then shared, so callers need no
  // null check.
  static const std::shared_ptr<IPresenceAnalytics> instance = std::make_shared<NoPresenceAnalytics>();
  return instance;
}

}  // namespace server
