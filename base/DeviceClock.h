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
  // Call when a server has told the time. If the time that continues from an earlier start is later than `now`, the
  // device's clock was ahead at that start. The time then continues from `now`.
  static void Correct(Date now);
  // False while the date is unknown, or only continues from an earlier start: the time between the starts is not known.
  static bool IsExact();
};

}  // namespace base
