#include "server/storage/sync/StorageRemoteFailures.h"

#include <algorithm>
#include <deque>
#include <mutex>

#include "server/core/NakamaQuitWork.h"
#include "server/core/calls/NetworkFailure.h"
#include "server/core/calls/RpcStatus.h"
#include "server/storage/CloudStorageLogger.h"

namespace server {
namespace {
struct Reported {
  std::mutex mutex;
  std::deque<std::exception_ptr> latest;
};
Reported& AllReported() {
  static Reported& reported = *new Reported;
  return reported;
}
}  // namespace

void StorageRemoteFailures::Log(const std::exception_ptr& error, const std::string& message,
                                const base::CancellationToken& token) {
  sdk::LogCategory& log = CloudStorageLogger::Service();
  if (NakamaQuitWork::NetworkClosed()) {
    log.Info("{} (app quitting; retried at next launch): {}", message, base::MessageOf(error));
    return MarkReported(error);
  }
  if (token.IsCancelled()) return log.Warn("{} (cancelled). Error: {}", message, base::MessageOf(error));
  const NetworkFailureLog::Outcome outcome = NetworkFailureLog::TryLog(log, error, message);
  if (outcome == NetworkFailureLog::Outcome::NotNetwork) log.Exception(error, message);
  if (outcome != NetworkFailureLog::Outcome::Transient) MarkReported(error);
}

void StorageRemoteFailures::MarkReported(const std::exception_ptr& error) {
  constexpr std::size_t mostKept = 16;  // enough, since callers check a failure at once
  const std::lock_guard lock(AllReported().mutex);
  std::deque<std::exception_ptr>& latest = AllReported().latest;
  latest.push_back(error);
  if (latest.size() > mostKept) latest.pop_front();
}

void StorageRemoteFailures::WarnUnlessOffline(const std::exception_ptr& error, const std::string& message) {
  if (TransientNetworkFailure::IsOffline(error)) {
    CloudStorageLogger::Service().Info("{} (device offline)", message);
  } else {
    CloudStorageLogger::Service().Warn("{}", message);
  }
}

bool StorageRemoteFailures::WasReported(const std::exception_ptr& error) {
  const std::lock_guard lock(AllReported().mutex);
  return error && std::ranges::find(AllReported().latest, error) != AllReported().latest.end();
}

bool StorageRemoteFailures::IsOutcomeUnknown(const std::exception_ptr& error) {
  const std::string message = base::MessageOf(error);
  const bool wasConnected =
      message.find("recvmsg") != std::string::npos || message.find("sendmsg") != std::string::npos;
  if (TransientNetworkFailure::IsOffline(error) && !wasConnected) return false;
  if (IsCancellation(error) || base::As<base::ArgumentRangeError>(error)) return true;  // an unknown answer
  using enum StatusCode;
  for (const StatusCode code : {Unknown, DeadlineExceeded, Aborted, Internal, Unavailable, DataLoss}) {
    if (HasStatus(error, code)) return true;
  }
  return false;
}

}  // namespace server
