#pragma once
#include "server/liveops/LiveOpsModule.h"
#include "server/liveops/lavaquest/ILavaQuestService.h"

namespace server {

struct LavaQuestSettingsAsset {
  bool enabled = true;
  // Binds and syncs the containers after each sign-in. If false, the game must call InitializeAfterAuthenticationAsync.
  bool autoInitializeOnAuth = true;
  static const base::Record& Fields();
};

class LavaQuestModule : public LiveOpsModule<LavaQuestModule, ILavaQuestService> {
 public:
  static constexpr const char* Name = "LavaQuest";
  static constexpr bool PreparesAnyServiceAfterReset = true;
  static void Initialize();
  static base::SharedTask<> Shutdown();
  static void WarnNotRegistered();
};

}  // namespace server
