#include "server/liveops/FeatureInstanceService.h"

#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/LogCategory.h"
#include "server/core/calls/ReadyClient.h"

namespace server {
ENUM_NAMES(FeatureInstanceError, Success, NotReady, Cancelled, RequestFailed, InvalidArgument)

static constexpr int degraded = 2;  // number of failures after which a warning is logged

static const sdk::LogCategory& Log() {
  static sdk::LogCategory& log = *new sdk::LogCategory("FeatureInstanceLogger.Service");
  return log;
}

FeatureInstanceService::FeatureInstanceService(std::shared_ptr<IFeatureInstanceClient> client,
                                               std::shared_ptr<IUserClient> userClient)
    : client_(base::Given(std::move(client), "client")),
      userClient_(base::Given(std::move(userClient), "userClient")) {}

// All features call this at the same time after a sign-in; they share one fetch.
base::FreeTask<IFeatureInstanceService::ListResult> FeatureInstanceService::List(base::CancellationToken token) {
  if (!IsReady()) {
    co_return sdk::Error(FeatureInstanceError::NotReady, DescribeNotReady(typeid(IFeatureInstanceClient)));
  }
  std::string userId;
  try {
    userId = userClient_->UserId();
  } catch (...) {
    co_return sdk::Error(FeatureInstanceError::RequestFailed, std::current_exception());
  }
  base::SharedTask<ListResult> fetch;
  {
    const std::lock_guard lock(mutex_);
    if (std::exchange(cachedUserId_, userId) != userId) Forget();
    if (cached_) co_return *cached_;
    const bool isUnderWay = fetch_ && !fetch_.HasEnded() && fetchToken_ == token;
    if (!isUnderWay) fetch_ = FetchAsync(generation_, fetchToken_ = token);
    fetch = fetch_;
  }
  co_return co_await fetch;
}

base::FreeTask<IFeatureInstanceService::ListResult> FeatureInstanceService::FetchAsync(int generation,
                                                                                       base::CancellationToken token) {
  using enum FeatureInstanceError;
  const bool isDegraded = failures_ >= degraded;
  co_await base::Yield();  // the caller holds the lock: do nothing before it is released
  if (isDegraded) {
    Log().Warn("FeatureInstanceService.List: retrying after 2 init failures. The service may be in a degraded state.");
  }
  for (const bool isLast : {false, true}) {
    const auto listing = co_await base::Settled(sdk::InvokeAsync([this, token] { return client_->List(token); }));
    if (listing.HasSucceeded()) {
      if (isLast) Log().Warn("FeatureInstanceService.List: retry succeeded after initial failure.");
      Commit(generation, listing.Result());
      co_return listing.Result();
    }
    const std::exception_ptr error = listing.Failure();
    const std::string why = base::Describe(error);
    if (listing.WasCancelled() && token.IsCancelled()) co_return sdk::Error(Cancelled, error);
    CountFailure(generation);
    if (isLast) {
      Log().Warn("FeatureInstanceService.List: retry also failed ({}). Returning RequestFailed.", why);
      co_return sdk::Error(RequestFailed, error);
    }
    Log().Warn("FeatureInstanceService.List: first attempt failed ({}). Retrying once.", why);
    if (token.IsCancelled()) co_return sdk::Error(Cancelled, error);
  }
  co_return RequestFailed;
}

void FeatureInstanceService::Forget() {
  cached_.reset();
  fetch_ = {};
  ++generation_;
  failures_ = 0;
}

void FeatureInstanceService::Commit(int generation, const FeatureInstanceListResult& list) {
  const std::lock_guard lock(mutex_);
  if (generation_ != generation) return;
  cached_ = list;
  failures_ = 0;
}

void FeatureInstanceService::CountFailure(int generation) {
  const std::lock_guard lock(mutex_);
  if (generation_ == generation) ++failures_;
}

void FeatureInstanceService::InvalidateListCache() {
  const std::lock_guard lock(mutex_);
  Forget();
}

}  // namespace server
