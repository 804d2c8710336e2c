#include "server/liveops/FeatureInstanceService.h"

#include "sdk/core/LogCategory.h"
#include "server/core/ReadyClient.h"

namespace server {
ENUM_NAMES(FeatureInstanceError, Success, NotReady, Cancelled, RequestFailed, InvalidArgument)

static constexpr int degraded = 2;  // failures

static const sdk::LogCategory& Log() {
  static sdk::LogCategory& log = *new sdk::LogCategory("FeatureInstanceLogger.Service");
  return log;
}

FeatureInstanceService::FeatureInstanceService(std::shared_ptr<IFeatureInstanceClient> client,
                                               std::function<std::string()> userId)
    : client_(std::move(client)), userId_(std::move(userId)) {}

base::SharedTask<IFeatureInstanceService::ListResult> FeatureInstanceService::List(base::CancellationToken token) {
  using enum FeatureInstanceError;
  if (!client_->IsReady()) co_return sdk::Error(NotReady, DescribeNotReady(typeid(IFeatureInstanceClient)));
  const std::string userId = userId_();
  FeatureInstanceListResult cached;
  if (!BeginFetch(userId, cached)) co_return cached;

  for (const bool isLast : {false, true}) {
    const auto listing = client_->List(token);
    co_await base::Settled(listing).Anywhere();
    if (listing.HasSucceeded()) {
      if (isLast) Log().Warn("FeatureInstanceService.List: retry succeeded after initial failure.");
      Commit(userId, listing.Result());
      co_return listing.Result();
    }
    const std::exception_ptr error = listing.Failure();
    const std::string why = base::MessageOf(error);
    if (listing.WasCancelled() && token.IsCancelled()) co_return sdk::Error(Cancelled, error);
    CountFailure();
    if (isLast) {
      Log().Warn("FeatureInstanceService.List: retry also failed ({}). Returning RequestFailed.", why);
      co_return sdk::Error(RequestFailed, error);
    }
    Log().Warn("FeatureInstanceService.List: first attempt failed ({}). Retrying once.", why);
    if (token.IsCancelled()) co_return sdk::Error(Cancelled, error);
  }
  co_return RequestFailed;
}

// False when the list is there already.
bool FeatureInstanceService::BeginFetch(const std::string& userId, FeatureInstanceListResult& cached) {
  const std::lock_guard lock(mutex_);
  const bool isSameUser = cachedUserId_ == userId;
  if (cached_ && isSameUser) {
    cached = *cached_;
    return false;
  }
  if (!isSameUser) failures_ = 0;
  cached_.reset();
  cachedUserId_ = userId;
  if (failures_ >= degraded) {
    Log().Warn("FeatureInstanceService.List: retrying after 2 init failures. The service may be in a degraded state.");
  }
  return true;
}

void FeatureInstanceService::Commit(const std::string& userId, const FeatureInstanceListResult& list) {
  const std::lock_guard lock(mutex_);
  if (cachedUserId_ != userId) return;  // another player has signed in meanwhile
  cached_ = list;
  failures_ = 0;
}

void FeatureInstanceService::CountFailure() {
  const std::lock_guard lock(mutex_);
  ++failures_;
}

void FeatureInstanceService::InvalidateListCache() {
  const std::lock_guard lock(mutex_);
  cached_.reset();
  failures_ = 0;
}

}  // namespace server
