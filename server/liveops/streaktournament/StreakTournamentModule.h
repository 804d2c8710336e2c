#pragma once
#include "server/liveops/LiveOpsModule.h"
#include "server/liveops/streaktournament/IStreakTournamentService.h"

namespace server {

struct StreakTournamentSettingsAsset {
  bool enabled = true;
  // Binds and syncs the containers after each sign-in. If false, the game must call InitializeAfterAuthenticationAsync.
  bool autoInitializeOnAuth = true;
  std::vector<std::string> botPortraits;  // not used yet: pictures for made-up rivals
  static const base::Record& Fields();
};

class StreakTournamentModule : public LiveOpsModule<StreakTournamentModule, IStreakTournamentService> {
 public:
  static constexpr const char* Name = "StreakTournament";
  static void Initialize();
  static base::SharedTask<> Shutdown();
  // Called if the module does not run. Prepares the service nevertheless if the game has registered one itself.
  static base::FreeTask<PostAuthInitStatus> PrepareWithoutModule(std::string userId, base::CancellationToken token);
};

}  // namespace server
