#pragma once
#include <cstdint>
#include <optional>

#include "base/Time.h"

namespace sdk {

// Measures a duration without its pauses.
class AnalyticsEventTimer {
 public:
  void Start();
  void Pause();   // does nothing unless the timer runs
  void Resume();  // does nothing unless the timer is paused
  void Stop();
  int GetDuration() const;  // milliseconds between Start and Stop; 0 until Stop is called

 private:
  std::optional<base::Date> start_, pause_;
  std::int64_t paused_ = 0, duration_ = 0;  // ticks of the dates
};

}  // namespace sdk
