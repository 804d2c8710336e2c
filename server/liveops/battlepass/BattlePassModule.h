#pragma once
#include "server/liveops/LiveOpsModule.h"
#include "server/liveops/battlepass/IBattlePassService.h"

namespace server {

struct BattlePassSettingsAsset {
  bool enabled = true;
  bool autoInitializeOnAuth = true;  // after each sign-in; else the game asks for it
  std::string premiumTrackId = "battlepass_premium";
  static const base::Record& Fields();
};

class BattlePassModule : public LiveOpsModule<BattlePassModule, IBattlePassService> {
 public:
  static constexpr const char* Name = "BattlePass";
  static void Initialize();
  static base::SharedTask<> Shutdown();
  static void WarnNotRegistered();
};

}  // namespace server
