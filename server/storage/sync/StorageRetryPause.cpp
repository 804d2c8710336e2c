#include "server/storage/sync/StorageRetryPause.h"

#include "sdk/core/ConnectivityService.h"
#include "server/core/calls/ConnectivityAwaiter.h"
#include "server/storage/CloudStorageLogger.h"

namespace server {

static base::FreeTask<> PauseAsync(std::shared_ptr<sdk::IConnectivityService> connectivity, int pauseMs, int mostMs,
                                   std::string waiting, base::CancellationToken token) {
  const base::Date end = ConnectivityAwaiter::StartCycleDeadlineUtc(mostMs);
  co_await base::Delay(pauseMs, token);
  const std::int64_t leftMs = ConnectivityAwaiter::RemainingMs(end);
  if (!connectivity || connectivity->CurrentState() == sdk::NetworkState::Connected || leftMs < 1) co_return;
  CloudStorageLogger::Service().Info("{} ({}); up to {}ms remaining in cycle budget (cap {}ms).", waiting,
                                     base::NameOf(connectivity->CurrentState()), leftMs, mostMs);
  co_await ConnectivityAwaiter::WaitForConnectedAsync(connectivity, leftMs, token);
}

base::FreeTask<> PauseForRetryAsync(StorageCore& core, int pauseMs, int mostMs, std::string waiting,
                                    base::CancellationToken token) {
  const auto pausing = PauseAsync(core.needs.connectivity, pauseMs, mostMs, std::move(waiting), token);
  co_await core.early.SettledAsync(pausing, token);
  pausing.Result();
}

}  // namespace server
