/*
 * Pings the server in a loop in which each successful answer sets the pause before the next ping.
 * RunAsync sends, then waits for the time that NextDelayMs derives from the stored wish. Begin
 * belongs before the first ping, since the installation id is empty until then.
 */
#include "server/presence/PresenceHeartbeat.h"

#include <algorithm>

#include "server/core/NakamaLogger.h"

namespace server {

void PresenceHeartbeat::Begin(std::string installationId) {
  installationId_ = std::make_shared<const std::string>(std::move(installationId));
  wishedSeconds_ = 0;
}
std::string PresenceHeartbeat::InstallationId() const {
  const auto id = installationId_.load();
  return id ? *id : "";
}

// A little before the server misses us.
std::int64_t PresenceHeartbeat::NextDelayMs() const {
  constexpr std::int64_t usual = 20, margin = 2, longest = 60;
  const std::int64_t wished = wishedSeconds_;
  // A wish of 30 gives 28000 ms, 2 gives 1000 ms, 300 gives 60000 ms, and 0 gives the usual 20000
  // ms.
  return 1000 * (wished < 1 ? usual : std::clamp<std::int64_t>(wished - margin, 1, longest));
}

base::SharedTask<> PresenceHeartbeat::RunAsync(base::CancellationToken token) {
  while (!token.IsCancelled()) {
    co_await SendAsync(current_(), token).Anywhere();
    co_await base::Settled(base::Delay(NextDelayMs(), token)).Anywhere();
  }
}

base::SharedTask<> PresenceHeartbeat::SendAsync(PresenceRef presence, base::CancellationToken token) {
  const base::SharedTask<> entering = line_.Enter(token);
  co_await base::Settled(entering).Anywhere();
  // The place in the line was not obtained, so Leave must not be called.
  if (!entering.HasSucceeded()) co_return;
  if (client_->IsReady()) {
    const base::SharedTask<std::int64_t> pinging = client_->PresencePingAsync(presence, InstallationId(), token);
    co_await base::Settled(pinging).Anywhere();
    if (pinging.HasSucceeded()) {
      // A failed ping leaves the former wish in force.
      wishedSeconds_ = pinging.Result();
    } else if (!token.IsCancelled()) {
      NakamaLogger::Presence().Warn("Presence ping failed (best effort): {}", base::MessageOf(pinging.Failure()));
    }
  }
  line_.Leave();
}

}  // namespace server
