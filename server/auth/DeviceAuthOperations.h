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

// Every sign-in with the device's id goes through here. Its caller may give up on it, but while it runs no other one
// begins: the next one waits, like a drain. From any thread.
class DeviceAuthOperations : public std::enable_shared_from_this<DeviceAuthOperations> {
 public:
  explicit DeviceAuthOperations(std::shared_ptr<const NakamaSettingsAsset> settings) : settings_(std::move(settings)) {}

  // Fails with base::TimeoutError when it takes too long, and with UnusableSessionException when no session comes.
  base::SharedTask<SessionRef> AuthenticateDeviceOperationAsync(
      std::function<base::SharedTask<SessionRef>(base::CancellationToken)> signIn, base::CancellationToken token);
  // Ends when none runs any more; NativeDeviceAuthDrainTimeoutException when that takes too long. As long as those go
  // on for which somebody has waited in vain, it fails at once.
  base::SharedTask<> DrainNativeDeviceAuthAsync(base::CancellationToken token);
  // Ends with the task and never fails: how it went wrong is logged with the description, unless it was cancelled.
  static base::SharedTask<> AwaitWithoutObservingResultAsync(base::AnySharedTask task, std::string description);

 private:
  // When none runs any more, `next` does, unless there is no next.
  base::SharedTask<> DrainAsync(base::AnySharedTask next, base::CancellationToken token);
  std::vector<base::AnySharedTask> RunningOrBegin(const base::AnySharedTask& next);  // what ran before
  [[noreturn]] void ThrowDrainTimeout(const base::CancellationToken& token, int timeoutMs) const;
  const std::shared_ptr<const NakamaSettingsAsset> settings_;
  std::mutex mutex_;
  std::vector<base::AnySharedTask> running_;
  base::SharedTask<> overdue_;
};

}  // namespace server
