#pragma once
#include "server/liveops/LiveOpsModule.h"
#include "server/liveops/dailyrewards/IDailyRewardsService.h"

namespace server {

struct DailyRewardsSettingsAsset {
  bool enabled = true;
  // Binds and syncs the containers after each sign-in. If false, the game must call InitializeAfterAuthenticationAsync.
  bool autoInitializeOnAuth = true;
  static const base::Record& Fields();
};

class DailyRewardsModule : public LiveOpsModule<DailyRewardsModule, IDailyRewardsService> {
 public:
  static constexpr const char* Name = "DailyRewards";
  static void Initialize();
  static base::SharedTask<> Shutdown();
  static void WarnNotRegistered();
};

}  // namespace server
