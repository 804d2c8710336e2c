#include "server/offers/common/OffersModuleLife.h"

#include "server/core/INakamaApiService.h"
#include "server/core/NakamaMainThread.h"

namespace server {
using Result = sdk::Result<OffersSyncAllResult, OffersError>;

static PostAuthInitStatus StatusOf(const Result& result) {
  using enum PostAuthInitStatus;
  if (result.IsFailure() && result.GetError().GetCode() == OffersError::Cancelled) return Cancelled;
  if (result.IsFailure()) {
    OffersLog().Warn("The offers could not be synced after the sign-in: {}", result.GetError().ToText());
    return NotSynced;
  }
  const OffersSyncAllResult& all = result.Value();
  if (all.Status == OffersSyncAllStatus::BindingsDropped) return UserChanged;
  return all.Offers.empty() && all.Failures.empty() ? NoActiveInstance : Ready;
}

static base::FreeTask<PostAuthInitStatus> PrepareAsync(const base::MainThread* main, SyncOffers sync,
                                                       base::CancellationToken token) {
  const auto syncing = std::make_shared<base::SharedTask<Result>>();
  co_await RunOn(main, [=] { *syncing = sync(token); });
  co_return StatusOf(co_await *syncing);
}

std::shared_ptr<LiveOpsModuleLife> ListenForOffers(SyncOffers sync) {
  const auto life = std::make_shared<LiveOpsModuleLife>(
      OffersLog(),
      [main = base::MainThread::Current(), sync](std::string, base::CancellationToken token) {
        return PrepareAsync(main, sync, std::move(token));
      },
      [](StorageClearReason) { return true; });  // the stores drop their data by themselves
  const bool canSignIn = sdk::MorvikTevlaServices::IsRegistered<INakamaApiService>();
  if (canSignIn) life->Listen(true);
  return life;
}

std::function<std::string()> UserIdSource() {
  if (const auto server = sdk::MorvikTevlaServices::TryGet<INakamaServer>()) {
    return [server] { return server->UserId(); };
  }
  return [] {
    const auto api = sdk::MorvikTevlaServices::TryGet<INakamaApiService>();  // the service may be registered later
    return api ? api->UserId() : "";
  };
}

}  // namespace server
