#pragma once
#include <cstdint>
#include <optional>

#include "base/Time.h"

namespace sdk {

// Measures a duration without its pauses.
class AnalyticsEventTimer {
 public:
  void Start();
  void Pause();   // only while it runs
  void Resume();  // only during a pause
  void Stop();
  int GetDuration() const;  // milliseconds between Start and Stop; 0 if the clock was set back

 private:
  std::optional<base::Date> start_, pause_;
  std::int64_t paused_ = 0, duration_ = 0;  // ticks of the dates
};

}  // namespace sdk
