#pragma once
#include "server/presence/stream/PresenceStreamConnectionState.h"

namespace server {

class PresenceStreamTeardown {
 public:
  // Closes the connection. Lets a running write finish first, but waits no longer than `budget`. Never fails.
  static base::FreeTask<> CloseAsync(PresenceConnectionRef connection, base::AnySharedTask budget);
};

}  // namespace server
