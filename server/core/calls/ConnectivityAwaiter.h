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
  // Returns a deadline that is `maxDelayMs` from now. Pass it only to RemainingMs: the two functions use a clock of
  // their own, since the player may change the device's clock.
  static base::Date StartCycleDeadlineUtc(int maxDelayMs);
  // Returns the time until a deadline of StartCycleDeadlineUtc; 0 if the deadline has passed.
  static std::int64_t RemainingMs(base::Date deadline);

  // Ends when the device is online, or after `timeoutMs`. Ask `connectivity` afterwards whether the device is online.
  // Ends at once if `connectivity` is null or `timeoutMs` is 0. Throws Cancelled if `token` is cancelled before or
  // during the wait.
  static base::SharedTask<> WaitForConnectedAsync(std::shared_ptr<sdk::IConnectivityService> connectivity,
                                                  std::int64_t timeoutMs, base::CancellationToken token = {});

  // Between two attempts: waits for `pauseMs`, and then until the device is online, but not longer than `mostMs` in
  // all.
  static base::FreeTask<> PauseAsync(std::shared_ptr<sdk::IConnectivityService> connectivity, int pauseMs, int mostMs,
                                     base::CancellationToken token);
};

}  // namespace server
