#pragma once
#include "base/Time.h"

namespace base {

// Corrects the device's clock. After an empty battery, the device starts in 1970 or on the day on which its system was
// built, until it is online. Date::UtcNow continues from the latest moment that the game has seen. Thread-safe.
class DeviceClock {
 public:
  // Call at the start of the game with the latest moment of earlier starts. From then on, Date::UtcNow is never
  // earlier.
  static void GoOnFrom(Date latest);
  // Call when a server has told the time. If the time that GoOnFrom has set is ahead of `now`, the device's clock was
  // wrong in an earlier start. The time then continues from `now`.
  static void Correct(Date now);
  // False while the date is unknown. Also false while it only continues from an earlier start, since the game cannot
  // know how long it was closed.
  static bool IsExact();
};

}  // namespace base
