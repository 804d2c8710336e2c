#include "sdk/core/UptimeWithSleep.h"

#include <cmath>
#include <ctime>

#include "base/Time.h"

namespace sdk {

static double SecondsOf(clockid_t clock) {
  timespec time{};
  clock_gettime(clock, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

double UptimeWithSleep() {
  const double awake = SecondsOf(CLOCK_MONOTONIC);  // first: the time between both calls is not sleep
  return base::Uptime() + std::floor(SecondsOf(CLOCK_BOOTTIME) - awake);
}

}  // namespace sdk
