#pragma once
#include "server/presence/stream/PresenceStreamConnectionState.h"

namespace server {

class PresenceStreamTeardown {
 public:
  // Lets a write that is under way end first, but only as long as the budget lasts. Never fails.
  static base::SharedTask<> CloseAsync(PresenceConnectionRef connection, base::AnySharedTask budget);
};

}  // namespace server
