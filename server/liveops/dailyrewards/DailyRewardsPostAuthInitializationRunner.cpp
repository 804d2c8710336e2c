#include "server/liveops/dailyrewards/DailyRewardsPostAuthInitializationRunner.h"

#include "server/liveops/LiveOpsModule.h"
#include "server/liveops/dailyrewards/DailyRewardsLogger.h"

namespace server {

base::FreeTask<PostAuthInitStatus> DailyRewardsPostAuthInitializationRunner::RunAsync(
    std::shared_ptr<IDailyRewardsService> service, std::shared_ptr<IFeatureInstanceService> featureInstanceService,
    std::shared_ptr<DailyRewardFeatureInstanceAssociationCache> associationCache, std::string userId,
    base::CancellationToken token, std::function<bool()> isCurrentUser) {
  base::Given(service, "service");
  const PostAuthInitialization run{
      .moduleName = "Daily Rewards",
      .featureId = "daily_rewards",
      .userId = std::move(userId),
      .instances = std::move(featureInstanceService),
      .associations = base::Given(std::move(associationCache), "associationCache"),
      .bind = BindToTheEnd(service),
      .syncAllAsync = [service](auto stop) { return SyncAllOrLogAsync(service, std::move(stop)); },
      .isCurrentUser = std::move(isCurrentUser),
      .policy = &DailyRewardsLog()};
  co_return co_await PostAuthInitializationHelper::RunAsync(WithService(run, service), std::move(token));
}

base::FreeTask<bool> DailyRewardsPostAuthInitializationRunner::SyncAllOrLogAsync(
    std::shared_ptr<IDailyRewardsService> service, base::CancellationToken token) {
  base::Given(service, "service");
  const auto reporter = std::dynamic_pointer_cast<IDailyRewardsSyncCacheReport>(service);
  const auto report = reporter ? co_await reporter->SyncAllReportingCacheAsync(token)
                               : IDailyRewardsSyncCacheReport::Report{co_await service->SyncAllAsync(token)};
  if (report.Result.IsFailure()) {
    ThrowOrLogSyncFailure(report.Result.GetError(), DailyRewardsLog());
    co_return false;
  }
  if (!report.Result.Value()) {
    DailyRewardsLog().Warn(
        "Post-auth sync: SyncAllAsync finished after the Daily Rewards bindings were dropped (account link/switch or "
        "shutdown); OnInitialized / OnAllSynced are not raised for the previous owner.");
  }
  co_return report.Result.Value() && !report.UsedCache;
}

}  // namespace server
