/*
 * Enters the write gate so that no other write is running when it completes the stream, then
 * disposes the connection. If the budget runs out before the gate is free, it disposes without
 * completing.
 */
#include "server/presence/stream/PresenceStreamTeardown.h"

#include "sdk/core/AsyncExtensions.h"

namespace server {

base::FreeTask<> PresenceStreamTeardown::CloseAsync(PresenceConnectionRef connection, base::AnySharedTask budget) {
  const base::SharedTask<> entering = connection->WriteGate.Enter();
  co_await base::FirstOf({entering, budget});
  connection->FailPendingAcks();
  const bool isAlone = entering.HasEnded();
  if (isAlone) {
    const auto completing = sdk::InvokeAsync([connection] { return connection->Connection->CompleteAsync(); });
    co_await base::FirstOf({completing, budget});
  }
  connection->Connection->Dispose();
  if (isAlone) connection->WriteGate.Leave();
}

}  // namespace server
