/*
 * Wakes every 5 s, first reports a recovery that is due, then measures how long the server has
 * been silent. Too long a silence is noted as the client's own doing and thrown as a retryable
 * failure.
 */
#include "server/presence/stream/PresenceStreamWatchdog.h"

#include "base/Text.h"

namespace server {

PresenceStreamWatchdog::PresenceStreamWatchdog(std::weak_ptr<IPresenceStreamHost> host,
                                               std::shared_ptr<PresenceStreamIncidentTracker> incidents,
                                               std::function<int()> connects)
    : host_(base::Given(host.lock(), "host")),
      incidents_(base::Given(std::move(incidents), "incidents")),
      connects_(base::Given(std::move(connects), "connects")) {}

base::FreeTask<> PresenceStreamWatchdog::RunAsync(PresenceConnectionRef connection, base::CancellationToken token) {
  const auto host = IPresenceStreamHost::Existing(host_);
  for (;;) {
    co_await host->DelayAsync(Interval, token);
    incidents_->RecoveredIfHealthy(*connection, host->Now(), connects_());
    const double limit = connection->ReceivedAny() ? ReadIdleTimeout : FirstMessageTimeout;
    // Silence of 65 s may be noticed about 5 s late, at the next pass.
    if (connection->SinceLastMessage(host->Now()) < limit) continue;
    // Noted before the throw, because the session asks for the reason once the failure arrives.
    incidents_->NoteClosedByClient(PresenceDropReason::Watchdog);
    throw PresenceStreamException(PresenceStreamFailure::Retryable,
                                  base::Format("No message from the presence server for {}s.", limit));
  }
}

}  // namespace server
