#include "server/liveops/dailyrewards/DailyRewardsModule.h"

#include "server/liveops/dailyrewards/DailyRewardsLogger.h"
#include "server/liveops/dailyrewards/DailyRewardsService.h"
#include "server/liveops/dailyrewards/GrpcDailyRewardsClient.h"

namespace server {
RECORD_FIELDS(DailyRewardsSettingsAsset, enabled, autoInitializeOnAuth)
using Services = sdk::MorvikTevlaServices;
using Service = std::shared_ptr<DailyRewardsService>;

// Whether all containers have the server's state.
static base::SharedTask<bool> SyncAllOrLogAsync(Service service, base::CancellationToken token) {
  const auto report = co_await service->SyncAllReportingCacheAsync(token).Anywhere();
  if (report.Result.IsSuccess()) co_return report.Result.Value() && !report.UsedCache;
  ThrowOrLogSyncFailure(report.Result.GetError(), DailyRewardsLog());
  co_return false;
}

void DailyRewardsModule::Initialize() {
  const auto settings =
      StartModule<IDailyRewardsService, DailyRewardsSettingsAsset>(DailyRewardsLog(), "Daily Rewards");
  if (!settings) return;
  const auto server = Services::Get<INakamaServer>();
  const auto client = std::make_shared<GrpcDailyRewardsClient>();
  server->RegisterClient<IDailyRewardsClient>(client);
  const Service service = DailyRewardsService::Create(client, server, Services::Get<IStorageService>());
  const PostAuthInitialization feature{
      .moduleName = "Daily Rewards",
      .featureId = "daily_rewards",
      .syncAllAsync = [service](auto token) { return SyncAllOrLogAsync(service, token); },
      .policy = &DailyRewardsLog()};
  Start(service, DailyRewardsLog(), PreparationOf(service, feature), settings->autoInitializeOnAuth);
}

base::SharedTask<> DailyRewardsModule::Shutdown() { return Stop<IDailyRewardsClient>(); }

void DailyRewardsModule::WarnNotRegistered() {
  DailyRewardsLog().Warn(
      "InitializeAfterAuthenticationAsync skipped: IDailyRewardsService is not registered (Daily Rewards disabled, "
      "DailyRewardsModule.Initialize was not run, or DailyRewardsModule.Shutdown was called).");
}

}  // namespace server
