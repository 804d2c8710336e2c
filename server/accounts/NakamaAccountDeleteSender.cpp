/*
 * Sends the deletion of an account and works out what became of it when the answer is late or an
 * error. SendAsync waits for the call for a limited time. Silence gives DeletionUnconfirmed, while
 * WatchAbandonedAsync follows the call to its end. After an error that leaves the outcome open,
 * AwaitDeletionAsync reads the account until its state is clear or the reads run out.
 */
#include "server/accounts/NakamaAccountDeleteSender.h"

#include <algorithm>

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/accounts/IAccountClient.h"
#include "server/accounts/NakamaAccountLifecycle.h"
#include "server/core/calls/ReadyClient.h"
#include "server/core/calls/TimeLimit.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
namespace {
using Status = DeleteAccountAndSignOutStatus;
using Result = DeleteAccountAndSignOutResult;
constexpr auto tag = "AccountLifecycle";

Result Tell(Status status, std::exception_ptr error) {
  NakamaLogger::Auth().WarnTag(tag, "Account deletion {}: {}", base::NameOf(status), base::MessageOf(error));
  return {status, std::move(error)};
}
}  // namespace

// Returns false for the refusals after which the server has surely done nothing.
bool NakamaAccountDeleteSender::MayHaveReachedTheServer(const std::exception_ptr& failure) {
  using enum StatusCode;
  constexpr StatusCode refusals[] = {InvalidArgument,    AlreadyExists, ResourceExhausted,
                                     FailedPrecondition, OutOfRange,    Unimplemented};
  // Without a status from the server, only a cancellation leaves the question open: the cancelled
  // call may already have left the device.
  if (!base::As<base::RpcError>(failure)) return IsCancellation(failure);
  return std::ranges::none_of(refusals, [&](StatusCode code) { return HasStatus(failure, code); });
}

base::SharedTask<Result> NakamaAccountDeleteSender::SendAsync(std::shared_ptr<IAccountService> accounts) {
  // The call may take 60 s, but the wait below ends after 15 s, so a slow call can still finish
  // after this method has returned.
  const base::CancellationSource callLimit;
  callLimit.CancelAfter(DeleteRpcDeadline);
  base::SharedTask<DeleteAccountResult> deleting;
  try {
    deleting = accounts->DeleteCurrentAccountAsync(callLimit.Token());
    // An empty task is turned into a failure here, because the code below needs a task to wait
    // for.
    if (!deleting) throw base::InvalidOperation("DeleteCurrentAccountAsync returned no task.");
  } catch (...) {
    co_return {Status::Failed, std::current_exception()};
  }
  co_await base::EndsWithin(deleting, DeleteTimeout);
  if (!deleting.HasEnded()) {  // checked only here: while the phone slept, an answer may have waited for this thread
    sdk::Forget(WatchAbandonedAsync(deleting));
    const base::TimeoutError late(
        base::Format("The server did not answer the deletion within {}s.", DeleteTimeout / 1000));
    co_return Tell(Status::DeletionUnconfirmed, std::make_exception_ptr(late));
  }
  callLimit.CancelAfter(-1);
  const std::exception_ptr error = deleting.Failure();
  if (!error && deleting.Result().Success) co_return {.Status = Status::Deleted};
  if (!error) {
    co_return {Status::Failed, std::make_exception_ptr(base::InvalidOperation(
                                   "The server did not confirm the deletion: the account was not deleted."))};
  }
  // The status comes from reading the account, but the call's error stays in the result, even if
  // the status is Deleted.
  co_return Tell(MayHaveReachedTheServer(error) ? co_await AwaitDeletionAsync() : Status::Failed, error);
}

// Failed means here that the account still exists. Only then is it read again: at most five reads
// with four pauses, so 8 s of pauses in all. Deleted and DeletionUnconfirmed end the loop at once.
base::SharedTask<Status> NakamaAccountDeleteSender::AwaitDeletionAsync() {
  constexpr int mostReads = 5;
  constexpr std::int64_t pause = 2000;  // ms
  Status status = co_await ConfirmDeletionAsync();
  for (int reads = 1; status == Status::Failed && reads < mostReads; ++reads) {
    co_await base::Delay(pause);
    status = co_await ConfirmDeletionAsync();
  }
  co_return status;
}

// While the deletion may still happen, this device must not sign in to the account by its id.
base::FreeTask<> NakamaAccountDeleteSender::WatchAbandonedAsync(base::SharedTask<DeleteAccountResult> deleting) {
  // A local of the coroutine, so the block lasts until the call has ended.
  const auto block = handler_->BlockRecoveryDeviceAuthFallback();
  co_await base::Settled(deleting);
  if (!deleting.Failure()) co_return;
  NakamaLogger::Auth().WarnTag(tag, "The abandoned account deletion failed: {}", base::MessageOf(deleting.Failure()));
}

base::SharedTask<Status> NakamaAccountDeleteSender::ConfirmDeletionAsync(base::CancellationToken token) {
  const auto read = [this](base::CancellationToken limit) {
    return GetReadyClient<IAccountClient>(*server_)->GetAccountAsync(std::move(limit));
  };
  const auto reading = co_await base::Settled(
      WithinTimeAsync<Account>(NakamaAccountLifecycle::AccountReadTimeout, read, std::move(token)));
  // A successful read proves that the account exists, so it is the deletion that Failed, not the
  // read.
  if (!reading.Failure()) co_return Status::Failed;
  NakamaLogger::Auth().WarnTag(tag, "Could not read the account: {}", base::MessageOf(reading.Failure()));
  co_return IsAccountGone(reading.Failure()) ? Status::Deleted : Status::DeletionUnconfirmed;
}

}  // namespace server
