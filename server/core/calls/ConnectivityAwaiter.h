#pragma once
#include <cstdint>
#include <memory>

#include "base/SharedTask.h"
#include "base/Time.h"
#include "sdk/core/ConnectivityService.h"

namespace server {

// For retries: waits until the device is online, with a time limit.
class ConnectivityAwaiter {
 public:
  static base::Date StartCycleDeadlineUtc(int maxDelayMs);
  static std::int64_t RemainingMs(base::Date deadline);  // until such a deadline; 0 if it has passed

  // Ends when the device is online, or after `timeoutMs`; ask the service which. Ends at once if the service is null or
  // the time is 0. Throws Cancelled if the token is already cancelled.
  static base::SharedTask<> WaitForConnectedAsync(std::shared_ptr<sdk::IConnectivityService> connectivity,
                                                  std::int64_t timeoutMs, base::CancellationToken token = {});

  // Between two attempts: waits for `pauseMs`, and then until the device is online, but not longer than `mostMs` in
  // all.
  static base::SharedTask<> PauseAsync(std::shared_ptr<sdk::IConnectivityService> connectivity, int pauseMs, int mostMs,
                                       base::CancellationToken token);
};

}  // namespace server
