#pragma once
#include "server/liveops/LiveOpsModule.h"
#include "server/liveops/battlepass/BattlePassSettingsAsset.h"
#include "server/liveops/battlepass/IBattlePassService.h"

namespace server {

class BattlePassModule : public LiveOpsModule<BattlePassModule, IBattlePassService> {
 public:
  static constexpr const char* Name = "BattlePass";
  static void Initialize();
  static base::SharedTask<> Shutdown();
  static void WarnNotRegistered();
};

}  // namespace server
