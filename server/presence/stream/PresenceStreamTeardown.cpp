#include "server/presence/stream/PresenceStreamTeardown.h"

namespace server {

base::SharedTask<> PresenceStreamTeardown::CloseAsync(PresenceConnectionRef connection, base::AnySharedTask budget) {
  const base::SharedTask<> entering = connection->WriteGate.Enter();
  co_await base::FirstOf({entering, budget}).Anywhere();
  connection->FailPendingAcks();
  if (entering.HasEnded()) {
    co_await base::FirstOf({connection->Connection->CompleteAsync(), budget}).Anywhere();
    connection->WriteGate.Leave();
  }
  connection->Connection->Dispose();
}

}  // namespace server
