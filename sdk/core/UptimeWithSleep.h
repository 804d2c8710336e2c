#pragma once

namespace sdk {

// Seconds of real time; only differences are meaningful. Unlike base::Uptime it goes on while the device sleeps.
double UptimeWithSleep();

}  // namespace sdk
