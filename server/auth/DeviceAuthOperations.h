#pragma once
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "base/Errors.h"
#include "base/SharedTask.h"
#include "server/core/session/Session.h"
#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

struct UnusableSessionException : base::InvalidOperation {
  UnusableSessionException() : InvalidOperation("Device authentication returned an unusable session.") {}
};

// Runs every sign-in with the device id, one at a time. A caller may stop waiting for its sign-in, but the next sign-in
// still waits until that has ended. Thread-safe.
class DeviceAuthOperations : public std::enable_shared_from_this<DeviceAuthOperations> {
 public:
  explicit DeviceAuthOperations(std::shared_ptr<const NakamaSettingsAsset> settings) : settings_(std::move(settings)) {}

  // Fails with base::TimeoutError if it takes too long, and with UnusableSessionException without a valid session.
  base::SharedTask<SessionRef> AuthenticateDeviceOperationAsync(
      std::function<base::SharedTask<SessionRef>(base::CancellationToken)> signIn, base::CancellationToken token);
  // Ends when no sign-in is running. Fails with NativeDeviceAuthDrainTimeoutException if that takes too long.
  // After such a timeout, every call of these two functions fails at once until the sign-ins that caused the timeout
  // have ended.
  base::SharedTask<> DrainNativeDeviceAuthAsync(base::CancellationToken token);
  // Ends with the task and never fails. If the task has failed, this is logged with `description`.
  static base::SharedTask<> AwaitWithoutObservingResultAsync(base::AnySharedTask task, std::string description);

 private:
  // Waits for the running sign-ins, then registers `next`, if any.
  base::FreeTask<> DrainAsync(base::AnySharedTask next, base::CancellationToken token);
  // Returns the running sign-ins. If there are none, registers `next` and returns an empty list.
  std::vector<base::AnySharedTask> RunningOrBegin(const base::AnySharedTask& next);
  [[noreturn]] void ThrowDrainTimeout(const base::CancellationToken& token, int timeoutMs) const;
  const std::shared_ptr<const NakamaSettingsAsset> settings_;
  std::mutex mutex_;
  std::vector<base::AnySharedTask> running_;
  base::SharedTask<> overdue_;
};

}  // namespace server
