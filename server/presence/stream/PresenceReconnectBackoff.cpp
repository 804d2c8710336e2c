/*
 * Doubles the longest pause with each failure up to Max, then draws from its upper half.
 */
#include "server/presence/stream/PresenceReconnectBackoff.h"

#include <algorithm>
#include <cmath>
#include <random>

namespace server {

double PresenceReconnectBackoff::Delay(int failures) {
  static thread_local std::mt19937 random{std::random_device()()};
  // Seven failures: min(1 * 64, 60) = 60, so 30 to 60 s.
  const double longest = std::min(First * std::exp2(failures - 1), Max);
  return longest * std::uniform_real_distribution(0.5, 1.0)(random);
}

}  // namespace server
