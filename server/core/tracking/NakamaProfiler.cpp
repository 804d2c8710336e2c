/*
 * Keeps a bounded list of calls behind a mutex: a start appends a pending record, the end with the
 * same id completes it, and Latest returns a copy in reverse order. MapToCallStatus reduces a gRPC
 * status to the coarser CallStatus.
 */
#include "server/core/tracking/NakamaProfiler.h"

#include <algorithm>

#include "base/Errors.h"

namespace server {
ENUM_NAMES(CallStatus, Success, Failure, Unknown, Broken)

CallStatus MapToCallStatus(StatusCode status) {
  const int number = static_cast<int>(status);
  // The valid codes run from 0 (OK) to 16 (Unauthenticated), so -1 or 17 throws.
  if (number < 0 || number > static_cast<int>(StatusCode::Unauthenticated)) {
    throw base::ArgumentRangeError("The gRPC status is unknown.", "status", std::to_string(number));
  }
  if (status == StatusCode::OK) return CallStatus::Success;
  return status == StatusCode::Unknown ? CallStatus::Unknown : CallStatus::Failure;
}

void NakamaProfiler::TrackRequestStart(std::int64_t id, const std::string& method, std::size_t requestBytes) {
  const std::lock_guard lock(mutex_);
  // A repeated id keeps its first record.
  if (std::ranges::find(calls_, id, &CallRecord::Id) != calls_.end()) return;
  calls_.push_back({.Id = id, .MethodName = method, .RequestBytes = requestBytes});
  // The 51st call pushes out the oldest.
  if (calls_.size() > Most) calls_.pop_front();
}

void NakamaProfiler::TrackRequestEnd(std::int64_t id, std::size_t responseBytes, double seconds, CallStatus status,
                                     const std::string& error) {
  const std::lock_guard lock(mutex_);
  const auto call = std::ranges::find(calls_, id, &CallRecord::Id);
  // Newer calls may have pushed this one out before it ended; its result is then dropped.
  if (call == calls_.end()) return;
  call->State = CallState::Completed;
  call->Status = status;
  call->Seconds = seconds;
  call->ResponseBytes = responseBytes;
  call->ErrorMessage = error;
}

std::vector<CallRecord> NakamaProfiler::Latest() const {
  const std::lock_guard lock(mutex_);
  return {calls_.rbegin(), calls_.rend()};
}

}  // namespace server
