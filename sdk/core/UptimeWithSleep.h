#pragma once

namespace sdk {

// Seconds of real time; only differences count. The clock of base::Uptime stands still while the device sleeps, and the
// player's time goes on.
double UptimeWithSleep();

}  // namespace sdk
