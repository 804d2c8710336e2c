#include "server/liveops/dailyrewards/DailyRewardsModule.h"

#include "server/liveops/dailyrewards/DailyRewardsDebugService.h"
#include "server/liveops/dailyrewards/DailyRewardsLogger.h"
#include "server/liveops/dailyrewards/DailyRewardsPostAuthInitializationRunner.h"
#include "server/liveops/dailyrewards/DailyRewardsService.h"
#include "server/liveops/dailyrewards/GrpcDailyRewardsClient.h"

namespace server {
RECORD_FIELDS(DailyRewardsSettingsAsset, enabled, autoInitializeOnAuth)
using Services = sdk::MorvikTevlaServices;

void DailyRewardsModule::Initialize() {
  const auto settings = StartModule<IDailyRewardsService, DailyRewardsSettingsAsset>(DailyRewardsLog(),
                                                                                     "Morvik > Nakama > Daily Rewards");
  if (!settings) return;
  const auto server = Services::Get<INakamaServer>();
  const auto client = std::make_shared<GrpcDailyRewardsClient>();
  const auto debugClient = std::make_shared<GrpcDailyRewardsDebugClient>();
  const auto service = DailyRewardsService::Create(client, server, Services::Get<IStorageService>());
  server->RegisterClient<IDailyRewardsClient>(client);
  server->RegisterClient<IDailyRewardsDebugClient>(debugClient);
  const auto associations = std::make_shared<DailyRewardFeatureInstanceAssociationCache>();
  const auto trackers = std::make_shared<DailyRewardTrackerRegistry>();
  trackers->Register(std::make_shared<DailyRewardKelEventTracker>());
  Services::Add<IDailyRewardTrackerRegistry>(trackers);
  Services::Add<IDailyRewardFeatureInstanceAssociationCache>(associations);
  Services::Add<IDailyRewardsImpressionApi>(std::make_shared<DailyRewardsImpressionApi>(trackers, associations));
  Services::Add<IDailyRewardsDebugService>(std::make_shared<DailyRewardsDebugService>(debugClient, service, service));

  const auto prepare = [associations](auto registered, const std::string& userId, auto token) {
    return DailyRewardsPostAuthInitializationRunner::RunAsync(registered, Services::TryGet<IFeatureInstanceService>(),
                                                              associations, userId, token,
                                                              LiveOpsModuleLife::IsCurrentUser(userId));
  };
  Start(service, DailyRewardsLog(), prepare, settings->autoInitializeOnAuth);
}

base::SharedTask<> DailyRewardsModule::Shutdown() {
  const base::SharedTask<> ending = Stop<IDailyRewardsClient>(&DailyRewardsLog());
  RemoveIfRegistered<IDailyRewardsImpressionApi>();
  RemoveIfRegistered<IDailyRewardTrackerRegistry>();
  RemoveIfRegistered<IDailyRewardFeatureInstanceAssociationCache>();
  RemoveIfRegistered<IDailyRewardsDebugService>();
  if (const auto server = Services::TryGet<INakamaServer>()) server->UnregisterClient<IDailyRewardsDebugClient>();
  return ending;
}

void DailyRewardsModule::WarnNotRegistered() {
  WarnNotStarted(
      DailyRewardsLog(),
      "InitializeAfterAuthenticationAsync skipped: IDailyRewardsService is not registered (Daily Rewards disabled, "
      "DailyRewardsModule.Initialize was not run, or DailyRewardsModule.Shutdown was called).");
}

}  // namespace server
