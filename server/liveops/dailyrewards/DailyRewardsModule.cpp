#include "server/liveops/dailyrewards/DailyRewardsModule.h"

#include "server/core/INakamaServer.h"
#include "server/core/NakamaModuleApi.h"
#include "server/liveops/LiveOpsModuleLife.h"
#include "server/liveops/dailyrewards/DailyRewardsLogger.h"
#include "server/liveops/dailyrewards/DailyRewardsService.h"
#include "server/liveops/dailyrewards/GrpcDailyRewardsClient.h"

namespace server {
RECORD_FIELDS(DailyRewardsSettingsAsset, enabled, autoInitializeOnAuth)
using Services = sdk::MorvikTevlaServices;
using Service = std::shared_ptr<DailyRewardsService>;

static std::shared_ptr<LiveOpsModuleLife> life;  // main thread

// Whether all containers have the server's state.
static base::SharedTask<bool> SyncAllOrLogAsync(Service service, base::CancellationToken token) {
  const auto report = co_await service->SyncAllReportingCacheAsync(token).Anywhere();
  if (report.Result.IsSuccess()) co_return report.Result.Value() && !report.UsedCache;
  const auto& error = report.Result.GetError();
  if (!ShouldSwallowSyncFailure(error)) {
    if (error.Exception()) std::rethrow_exception(error.Exception());
    throw base::InvalidOperation("Post-auth SyncAllAsync failed (" + error.ToText() + ")");
  }
  DailyRewardsLog().Warn("Post-auth SyncAllAsync skipped ({}): {}", base::NameOf(error.GetCode()), error.Message());
  co_return false;
}

static base::SharedTask<PostAuthInitStatus> PrepareAsync(Service service, std::string userId,
                                                         base::CancellationToken token) {
  PostAuthInitialization run{
      .moduleName = "Daily Rewards",
      .featureId = "daily_rewards",
      .userId = userId,
      .instances = Services::TryGet<IFeatureInstanceService>(),
      .bindContainerIds = [service](std::vector<std::string> ids, auto) { return service->BindContainerIds(ids); },
      .emptySnapshot = service,
      .syncAllAsync = [service](base::CancellationToken stop) { return SyncAllOrLogAsync(service, stop); },
      .getContainerCount = [service] { return static_cast<int>(service->Containers().size()); },
      .isCurrentUser = LiveOpsModuleLife::IsCurrentUser(userId),
      .log = &DailyRewardsLog()};
  return PostAuthInitializationHelper::RunAsync(std::move(run), std::move(token));
}

void DailyRewardsModule::Initialize() {
  const auto settings =
      StartModule<IDailyRewardsService, DailyRewardsSettingsAsset>(DailyRewardsLog(), "Daily Rewards");
  if (!settings) return;
  const auto server = Services::Get<INakamaServer>();
  const auto client = std::make_shared<GrpcDailyRewardsClient>();
  server->RegisterClient<IDailyRewardsClient>(client);
  const Service service = DailyRewardsService::Create(client, server, Services::Get<IStorageService>());
  Services::Add<IDailyRewardsService>(service);

  life = std::make_shared<LiveOpsModuleLife>(
      DailyRewardsLog(),
      [service](std::string userId, base::CancellationToken token) { return PrepareAsync(service, userId, token); },
      [service](StorageClearReason reason) { service->OnStorageCleared(reason); });
  life->Listen(settings->autoInitializeOnAuth);
  DailyRewardsLog().Info("Module registered");
}

base::SharedTask<> DailyRewardsModule::Shutdown() {
  life = nullptr;  // hears nothing any more
  const auto service = Services::TryGet<IDailyRewardsService>();
  RemoveIfRegistered<IDailyRewardsService>();
  if (const auto server = Services::TryGet<INakamaServer>()) server->UnregisterClient<IDailyRewardsClient>();
  if (service) co_await service->ShutdownAsync().Anywhere();
}

base::SharedTask<> DailyRewardsModule::InitializeAfterAuthenticationAsync(std::string userId,
                                                                          base::CancellationToken token) {
  if (life) return life->InitializeAfterAuthenticationAsync(std::move(userId), std::move(token));
  DailyRewardsLog().Warn("InitializeAfterAuthenticationAsync skipped: the module does not run.");
  return base::AllOf({});
}

std::optional<PostAuthInitResult> DailyRewardsModule::ResultFor(const std::string& userId) {
  return life ? life->ResultFor(userId) : std::nullopt;
}

}  // namespace server
