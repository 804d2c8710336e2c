/*
 * Keeps a short history of server calls, matched by id from start to end, behind one mutex.
 */
#include "server/core/NakamaProfiler.h"

#include <algorithm>

namespace server {

void NakamaProfiler::TrackRequestStart(std::int64_t id, const std::string& method, std::size_t bytes) {
  constexpr std::size_t most = 50;
  const std::lock_guard lock(mutex_);
  calls_.push_back({.Id = id, .MethodName = method, .RequestBytes = bytes});
  // The 51st call pushes out the oldest, even one that is still pending.
  if (calls_.size() > most) calls_.pop_front();
}

void NakamaProfiler::TrackRequestEnd(std::int64_t id, std::size_t bytes, std::int64_t elapsedMs, StatusCode status,
                                     const std::string& error) {
  const std::lock_guard lock(mutex_);
  const auto call = std::ranges::find(calls_, id, &CallRecord::Id);
  // The call may have been pushed out before its answer came; the end is then ignored.
  if (call == calls_.end()) return;
  call->State = CallState::Completed;
  call->Status = status;
  call->ElapsedMs = elapsedMs;
  call->ResponseBytes = bytes;
  call->ErrorMessage = error;
}

std::vector<CallRecord> NakamaProfiler::Latest() const {
  const std::lock_guard lock(mutex_);
  // A copy, so the caller can read it without the lock.
  return {calls_.rbegin(), calls_.rend()};
}

}  // namespace server
