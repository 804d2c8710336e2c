#pragma once
#include <cstdint>
#include <memory>

#include "base/SharedTask.h"
#include "base/Time.h"
#include "sdk/core/ConnectivityService.h"

namespace server {

// For those who try again: waits until the device is online, and no longer than they want.
class ConnectivityAwaiter {
 public:
  static base::Date StartCycleDeadlineUtc(int maxDelayMs);
  static std::int64_t RemainingMs(base::Date deadline);  // of one that began there; 0 when it has passed

  // Ends when the device is online, or after that time; look at the service to know which. Without a service, or
  // without time, it ends at once. Throws Cancelled when the token is cancelled already.
  static base::SharedTask<> WaitForConnectedAsync(std::shared_ptr<sdk::IConnectivityService> connectivity,
                                                  std::int64_t timeoutMs, base::CancellationToken token = {});

  // Between two tries: waits that long, and then until the device is online, but not longer than `mostMs` in all.
  static base::SharedTask<> PauseAsync(std::shared_ptr<sdk::IConnectivityService> connectivity, int pauseMs, int mostMs,
                                       base::CancellationToken token);
};

}  // namespace server
