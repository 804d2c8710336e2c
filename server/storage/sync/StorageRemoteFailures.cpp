#include "server/storage/sync/StorageRemoteFailures.h"

#include <mutex>

#include "server/core/NakamaQuitWork.h"
#include "server/core/NetworkFailure.h"
#include "server/core/RpcStatus.h"
#include "server/storage/CloudStorageLogger.h"

namespace server {
namespace {
struct Reported {
  std::mutex mutex;
  std::exception_ptr last;
};
Reported& Last() {
  static Reported& reported = *new Reported;
  return reported;
}
}  // namespace

void StorageRemoteFailures::Log(const std::exception_ptr& error, const std::string& message) {
  sdk::LogCategory& log = CloudStorageLogger::Service();
  {
    const std::lock_guard lock(Last().mutex);
    Last().last = error;
  }
  if (NakamaQuitWork::NetworkClosed()) {
    return log.Info("{} (app quitting; retried at next launch): {}", message, base::MessageOf(error));
  }
  if (NetworkFailureLog::TryLog(log, error, message) == NetworkFailureLog::Outcome::NotNetwork) {
    log.Exception(error, message);
  }
}

void StorageRemoteFailures::WarnUnlessOffline(const std::exception_ptr& error, const std::string& message) {
  if (TransientNetworkFailure::IsOffline(error)) {
    CloudStorageLogger::Service().Info("{} (device offline)", message);
  } else {
    CloudStorageLogger::Service().Warn("{}", message);
  }
}

bool StorageRemoteFailures::WasReported(const std::exception_ptr& error) {
  const std::lock_guard lock(Last().mutex);
  return error && Last().last == error;
}

bool StorageRemoteFailures::IsOutcomeUnknown(const std::exception_ptr& error) {
  const std::string message = base::MessageOf(error);
  const bool wasConnected =
      message.find("recvmsg") != std::string::npos || message.find("sendmsg") != std::string::npos;
  if (TransientNetworkFailure::IsOffline(error) && !wasConnected) return false;
  if (IsCancellation(error)) return true;
  using enum StatusCode;
  for (const StatusCode code : {Unknown, DeadlineExceeded, Aborted, Internal, Unavailable, DataLoss}) {
    if (HasStatus(error, code)) return true;
  }
  return false;
}

}  // namespace server
