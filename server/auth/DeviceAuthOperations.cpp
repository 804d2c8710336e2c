#include "server/auth/DeviceAuthOperations.h"

#include "base/Time.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/auth/AuthFailure.h"
#include "server/auth/NakamaSessionTokenStore.h"
#include "server/core/calls/TimeLimit.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {

std::vector<base::AnySharedTask> DeviceAuthOperations::RunningOrBegin(const base::AnySharedTask& next) {
  const std::lock_guard lock(mutex_);
  std::erase_if(running_, [](const base::AnySharedTask& task) { return task.HasEnded(); });
  std::vector<base::AnySharedTask> running = running_;
  if (running.empty() && next) running_.push_back(next);
  return running;
}

base::SharedTask<SessionRef> DeviceAuthOperations::AuthenticateDeviceOperationAsync(
    std::function<base::SharedTask<SessionRef>(base::CancellationToken)> signIn, base::CancellationToken token) {
  const base::SharedCompletion<> begun;  // keeps the place until the call has begun
  co_await DrainAsync(begun.Task(), token);
  const auto start = [self = shared_from_this(), signIn = std::move(signIn)](base::CancellationToken limit) {
    const base::SharedTask<SessionRef> task = sdk::InvokeAsync([=] { return signIn(limit); });
    const std::lock_guard lock(self->mutex_);
    self->running_.push_back(task);
    return task;
  };
  const base::SharedTask<SessionRef> signingIn =
      WithinTimeAsync<SessionRef>(settings_->ResolveInitTimeoutMs(), start, std::move(token));
  begun.TrySucceed();  // also if the call was never made
  const SessionRef session = co_await signingIn;
  if (!IsUsableSession(session)) throw UnusableSessionException();
  co_return session;
}

void DeviceAuthOperations::ThrowDrainTimeout(const base::CancellationToken& token, int timeoutMs) const {
  token.ThrowIfCancelled();
  NakamaLogger::Auth().Warn(
      "Native device-auth drain still running after {}ms; not starting another AuthenticateAsyncWithDeviceId",
      timeoutMs);
  throw NativeDeviceAuthDrainTimeoutException(timeoutMs);
}

base::SharedTask<> DeviceAuthOperations::DrainNativeDeviceAuthAsync(base::CancellationToken token) {
  return DrainAsync({}, std::move(token));
}

base::FreeTask<> DeviceAuthOperations::DrainAsync(base::AnySharedTask next, base::CancellationToken token) {
  token.ThrowIfCancelled();
  const int timeoutMs = settings_->ResolveInitTimeoutMs();
  bool isOverdue = false;
  {
    const std::lock_guard lock(mutex_);
    isOverdue = overdue_ && !overdue_.HasEnded();
  }
  if (isOverdue) ThrowDrainTimeout(token, timeoutMs);
  const double end = base::Uptime() + timeoutMs / 1000.0;
  for (auto running = RunningOrBegin(next); !running.empty(); running = RunningOrBegin(next)) {
    const auto left = static_cast<std::int64_t>((end - base::Uptime()) * 1000);
    const base::SharedTask<> all = base::AllOf(std::move(running));
    if (co_await base::EndsWithin(all, std::max<std::int64_t>(left, 0), token)) {
      co_await AwaitWithoutObservingResultAsync(all, "Native device-auth drain");
      continue;
    }
    {
      const std::lock_guard lock(mutex_);
      overdue_ = all;
    }
    ThrowDrainTimeout(token, timeoutMs);
  }
}

base::SharedTask<> DeviceAuthOperations::AwaitWithoutObservingResultAsync(base::AnySharedTask task,
                                                                          std::string description) {
  if (!task) co_return;
  co_await base::Settled(task);
  if (!task.HasFailed()) co_return;
  for (const std::exception_ptr& error : task.Failures()) {
    NakamaLogger::Auth().Warn("{} ended with {}: {}", description, base::TypeNameOf(error), base::Describe(error));
  }
}

}  // namespace server
