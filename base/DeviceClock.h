#pragma once
#include "base/Time.h"

namespace base {

// Whether the device's calendar can be trusted. After an empty battery it begins in 1970, or on the day on which its
// system was built, until the device is online. Date::UtcNow goes on nevertheless: from the latest moment that the game
// has seen. From any thread.
class DeviceClock {
 public:
  // At the start of the game, with the latest moment of earlier starts. From now on Date::UtcNow is never before that.
  static void GoOnFrom(Date latest);
  // When a server has told the time. A later moment of GoOnFrom came from a clock that ran ahead: it is forgotten.
  static void Correct(Date now);
  // False when the date is not known at all, and while time only goes on from an earlier start: nobody knows then how
  // much has passed since.
  static bool IsExact();
};

}  // namespace base
