#include "sdk/core/BackOff.h"

#include <algorithm>
#include <cmath>
#include <random>

namespace sdk {

static std::mt19937& Random() {
  static thread_local std::mt19937 random{std::random_device()()};
  return random;
}

static constexpr int minBaseDelayMs = 2;

BackOff::BackOff(int maxRetries, int baseDelayMs, int maxDelayMs)
    : maxRetries_(maxRetries),
      baseDelayMs_(std::max(baseDelayMs, minBaseDelayMs)),
      maxDelayMs_(std::max(baseDelayMs_, maxDelayMs)),
      minDelayMs_(baseDelayMs_ / 2) {
  if (maxRetries < 0) {
    throw base::ArgumentRangeError("maxRetries must be >= 0.", "maxRetries", std::to_string(maxRetries));
  }
}

int BackOff::NextDelayMs() {
  if (IsExhausted()) return -1;
  const double wanted = std::pow(2.0, retryCount_) * baseDelayMs_;
  const int cap = static_cast<int>(std::clamp<double>(wanted, minDelayMs_, maxDelayMs_));
  ++retryCount_;
  return lastDelayMs_ = std::uniform_int_distribution(minDelayMs_, cap)(Random());
}

std::int64_t BackOff::PauseMs(int failures, double mostSeconds, double firstSeconds) {
  const auto most = static_cast<std::int64_t>(1000 * std::min(firstSeconds * std::exp2(failures - 1), mostSeconds));
  return std::uniform_int_distribution(most / 2, most)(Random());
}

bool BackOff::TryDelay(base::SharedTask<>& task, int& delayMs, base::CancellationToken token) {
  delayMs = NextDelayMs();
  task = delayMs < 0 ? base::SharedTask<>() : base::Delay(delayMs, std::move(token));
  return delayMs >= 0;
}

base::SharedTask<bool> BackOff::TryDelayAsync(base::CancellationToken token) {
  base::SharedTask<> pause;
  int delay = 0;
  if (!TryDelay(pause, delay, token)) co_return false;
  co_await pause;
  co_return true;
}

}  // namespace sdk
