#include "sdk/analytics/AnalyticsEventTimer.h"

#include <algorithm>
#include <climits>

namespace sdk {
using base::Date;

void AnalyticsEventTimer::Start() {
  *this = {};
  start_ = Date::UtcNow();
}
void AnalyticsEventTimer::Pause() {
  if (start_ && !pause_) pause_ = Date::UtcNow();
}
void AnalyticsEventTimer::Resume() {
  if (pause_) paused_ += Date::UtcNow().SecondsSince(*pause_);
  pause_.reset();
}
void AnalyticsEventTimer::Stop() {
  Resume();
  const double duration = start_ ? Date::UtcNow().SecondsSince(*start_) - paused_ : 0;
  *this = {};
  duration_ = duration;
}
int AnalyticsEventTimer::GetDuration() const {
  return static_cast<int>(std::clamp<double>(duration_ * 1000, 0, INT_MAX));  // the clock may have been set meanwhile
}

}  // namespace sdk
