#include "server/accounts/NakamaAccountDeleteSender.h"

#include <algorithm>

#include "base/Errors.h"
#include "base/Letters.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/accounts/IAccountClient.h"
#include "server/core/NakamaLogger.h"
#include "server/core/TimeLimit.h"

namespace server {
namespace {
using Status = DeleteAccountAndSignOutStatus;
using Result = DeleteAccountAndSignOutResult;
constexpr auto tag = "AccountLifecycle";
constexpr std::int64_t answerMs = 15000, callMs = 60000, confirmMs = 5000;

// A server that answered one of these has done nothing.
bool MayHaveReachedTheServer(const std::exception_ptr& error) {
  using enum StatusCode;
  constexpr StatusCode refusals[] = {InvalidArgument,    AlreadyExists, ResourceExhausted,
                                     FailedPrecondition, OutOfRange,    Unimplemented};
  if (!base::As<base::RpcError>(error)) return IsCancellation(error);
  return std::ranges::none_of(refusals, [&](StatusCode code) { return HasStatus(error, code); });
}

bool IsAccountGone(const std::exception_ptr& error) {
  if (HasStatus(error, StatusCode::NotFound)) return true;
  if (!HasStatus(error, StatusCode::Unauthenticated) && !HasStatus(error, StatusCode::PermissionDenied)) return false;
  return base::HasInAnyCase(base::As<base::RpcError>(error)->detail, "account deleted");
}

Result Tell(Status status, std::exception_ptr error) {
  NakamaLogger::Auth().WarnTag(tag, "Account deletion {}: {}",
                               status == Status::Deleted               ? "Deleted"
                               : status == Status::DeletionUnconfirmed ? "DeletionUnconfirmed"
                                                                       : "Failed",
                               base::MessageOf(error));
  return {status, std::move(error)};
}
}  // namespace

base::SharedTask<Result> NakamaAccountDeleteSender::SendAsync(std::shared_ptr<IAccountService> accounts) {
  const base::CancellationSource callLimit;
  callLimit.CancelAfter(callMs);
  const base::SharedTask<> deleting = accounts->DeleteCurrentAccountAsync(callLimit.Token());
  if (!co_await base::EndsWithin(deleting, answerMs)) {
    sdk::Forget(WatchAbandonedAsync(deleting));
    const base::TimeoutError late(base::Format("The server did not answer the deletion within {}s.", answerMs / 1000));
    co_return Tell(Status::DeletionUnconfirmed, std::make_exception_ptr(late));
  }
  callLimit.CancelAfter(-1);
  const std::exception_ptr error = deleting.Failure();
  if (!error) co_return {.Status = Status::Deleted};
  co_return Tell(MayHaveReachedTheServer(error) ? co_await ConfirmDeletionAsync() : Status::Failed, error);
}

// While it may still be done, this device does not sign in to an account that is about to go.
base::SharedTask<> NakamaAccountDeleteSender::WatchAbandonedAsync(base::SharedTask<> deleting) {
  const auto block = handler_->BlockDeviceAuth();
  co_await base::Settled(deleting).Anywhere();
  if (!deleting.Failure()) co_return;
  NakamaLogger::Auth().WarnTag(tag, "The abandoned account deletion failed: {}", base::MessageOf(deleting.Failure()));
}

base::SharedTask<Status> NakamaAccountDeleteSender::ConfirmDeletionAsync() {
  const auto read = [this](base::CancellationToken limit) {
    return server_->GetClient<IAccountClient>()->GetAccountAsync(std::move(limit));
  };
  const base::SharedTask<Account> reading = WithinTimeAsync<Account>(confirmMs, read, {});
  co_await base::Settled(reading);
  if (!reading.Failure()) co_return Status::Failed;
  co_return IsAccountGone(reading.Failure()) ? Status::Deleted : Status::DeletionUnconfirmed;
}

}  // namespace server
