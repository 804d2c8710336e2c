#pragma once
#include "base/Time.h"

namespace base {

// Keeps Date::UtcNow from falling back with the device's clock. After an empty battery, the device starts in 1970 or on
// the day on which its system was built, until it is online. Date::UtcNow then continues from the latest date that the
// game has seen. Thread-safe.
class DeviceClock {
 public:
  // Call at the start of the game with the latest date that earlier starts have seen. If the device's clock is behind
  // `latest`, Date::UtcNow continues from `latest`.
  static void GoOnFrom(Date latest);
  // Call when a server has told the time. If the date of GoOnFrom turns out to be ahead of `now`, it came from a wrong
  // clock, and `now` replaces it. Never moves Date::UtcNow forward.
  static void Correct(Date now);
  // Returns false while the device's clock is before 2025, or behind the date that continues from an earlier start. The
  // game then cannot know how long it was closed.
  static bool IsExact();
};

}  // namespace base
