#include "server/liveops/KeptMoments.h"

#include <cmath>

#include "sdk/core/UptimeWithSleep.h"

namespace server {

// When the program started, by the trusted clock. Changes only when that clock is set.
base::Date KeptMoments::TimeAtStart() const { return time_->TrustedUtcNow().AddSeconds(-sdk::UptimeWithSleep()); }

void KeptMoments::Note(ByContainer& moments) {
  if (!time_) return;
  moments[containerId_] = time_->TrustedUtcNow();
  noted_[&moments] = TimeAtStart();
}

bool KeptMoments::FollowClock() {
  constexpr double bearable = 5;  // seconds
  bool hasMoved = false;
  for (auto& [moments, start] : noted_) {
    const auto moment = moments->find(containerId_);
    const double ahead = TimeAtStart().SecondsSince(start);
    if (moment == moments->end() || std::abs(ahead) <= bearable) continue;
    moment->second = moment->second.AddSeconds(ahead);
    start = start.AddSeconds(ahead);
    hasMoved = true;
  }
  return hasMoved;
}

}  // namespace server
