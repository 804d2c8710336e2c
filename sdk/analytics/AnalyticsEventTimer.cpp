/*
 * Takes durations from the UTC clock: Resume adds up the pauses, and Stop subtracts them and
 * resets everything but the result.
 */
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
  if (pause_) paused_ += Date::UtcNow().Ticks() - pause_->Ticks();
  pause_.reset();
}
void AnalyticsEventTimer::Stop() {
  // Ends an open pause first. Started at 0 s, paused from 10 to 25 s and stopped at 60 s, the
  // timer gives 45000.
  Resume();
  const std::int64_t duration = start_ ? Date::UtcNow().Ticks() - start_->Ticks() - paused_ : 0;
  *this = {};
  duration_ = duration;
}
int AnalyticsEventTimer::GetDuration() const {
  constexpr int ticksPerMillisecond = 10000;
  return static_cast<int>(
      std::clamp<std::int64_t>(duration_ / ticksPerMillisecond, 0, INT_MAX));  // the clock may have been set in between
}

}  // namespace sdk
