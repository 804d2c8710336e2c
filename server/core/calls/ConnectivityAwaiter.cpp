/*
 * Lets retries wait for a connection within a time limit. PauseAsync fixes its deadline first,
 * then sleeps, and spends only the rest on waiting for the device to come online. That wait races
 * the event of the connectivity service against a timer.
 */
#include "server/core/calls/ConnectivityAwaiter.h"

#include <algorithm>

namespace server {
using sdk::NetworkState;

// The date at the first call plus the time since then, since an offline player may set the clock back.
static base::Date SteadyNow() {
  static const double start = base::Uptime();
  static const base::Date date = base::Date::UtcNow();
  return date.AddSeconds(base::Uptime() - start);
}

base::Date ConnectivityAwaiter::StartCycleDeadlineUtc(int maxDelayMs) {
  return SteadyNow().AddSeconds(maxDelayMs / 1000.0);
}
std::int64_t ConnectivityAwaiter::RemainingMs(base::Date deadline) {
  const std::int64_t ticks = deadline.Ticks() - SteadyNow().Ticks();
  // Whole milliseconds, rounded down: 1.9 ms gives 1, and anything below 1 ms gives 0, which ends
  // a wait at once.
  return std::max<std::int64_t>(ticks / (base::Date::TicksPerSecond / 1000), 0);
}

static base::FreeTask<> WaitForConnected(std::shared_ptr<sdk::IConnectivityService> connectivity,
                                         std::int64_t timeoutMs, base::CancellationToken token) {
  const base::SharedCompletion<> connected;
  const std::uint64_t handler =
      connectivity->OnConnectivityChanged.Add("ConnectivityAwaiter", [connected](NetworkState state) {
        if (state == NetworkState::Connected) connected.TrySucceed();
      });
  // Asked again after subscribing: a connection made between the caller's check and the
  // subscription raises no event here, and would be missed until the timeout.
  if (connectivity->CurrentState() == NetworkState::Connected) connected.TrySucceed();
  // Linked to `token`, so that either the caller or the connection can end the timer early.
  const base::CancellationSource stop({token});
  co_await base::FirstOf({connected.Task(), base::Delay(timeoutMs, stop.Token())});
  connectivity->OnConnectivityChanged.Remove(handler);
  stop.Cancel();
  // A connection wins over a cancellation that comes at the same time. After a mere timeout the
  // token is not cancelled, so the function returns normally.
  if (!connected.Task().HasEnded()) token.ThrowIfCancelled();
}

base::SharedTask<> ConnectivityAwaiter::WaitForConnectedAsync(std::shared_ptr<sdk::IConnectivityService> connectivity,
                                                              std::int64_t timeoutMs, base::CancellationToken token) {
  // This function is no coroutine, so a token that is already cancelled throws at the call itself
  // and not through the task.
  token.ThrowIfCancelled();
  if (connectivity && timeoutMs >= 1 && connectivity->CurrentState() != NetworkState::Connected) {
    return WaitForConnected(std::move(connectivity), timeoutMs, std::move(token));
  }
  return base::AllOf({});
}

base::FreeTask<> ConnectivityAwaiter::PauseAsync(std::shared_ptr<sdk::IConnectivityService> connectivity, int pauseMs,
                                                 int mostMs, base::CancellationToken token) {
  // Taken before the pause, so that the pause counts: with `pauseMs` 2000 and `mostMs` 5000, about
  // 3000 ms remain for the connection.
  const base::Date end = StartCycleDeadlineUtc(mostMs);
  co_await base::Delay(pauseMs, token);
  co_await WaitForConnectedAsync(connectivity, RemainingMs(end), token);
}

}  // namespace server
