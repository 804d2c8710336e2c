#pragma once
#include "server/liveops/LiveOpsModule.h"
#include "server/liveops/streaktournament/IStreakTournamentService.h"

namespace server {

struct StreakTournamentSettingsAsset {
  bool enabled = true;
  bool autoInitializeOnAuth = true;       // after each sign-in; else the game asks for it
  std::vector<std::string> botPortraits;  // pictures for players whom the server has made up
  static const base::Record& Fields();
};

class StreakTournamentModule : public LiveOpsModule<StreakTournamentModule, IStreakTournamentService> {
 public:
  static constexpr const char* Name = "StreakTournament";
  static void Initialize();
  static base::SharedTask<> Shutdown();
  // A service that the game has registered itself is prepared, too.
  static base::SharedTask<PostAuthInitStatus> PrepareWithoutModule(std::string userId, base::CancellationToken token);
};

}  // namespace server
