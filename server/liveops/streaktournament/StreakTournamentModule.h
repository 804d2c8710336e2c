#pragma once
#include "server/liveops/LiveOpsModule.h"
#include "server/liveops/streaktournament/IStreakTournamentService.h"

namespace server {

struct StreakTournamentSettingsAsset {
  bool enabled = true;
  bool autoInitializeOnAuth = true;  // after each sign-in; else the game asks for it
  static const base::Record& Fields();
};

class StreakTournamentModule : public LiveOpsModule<StreakTournamentModule, IStreakTournamentService> {
 public:
  static constexpr const char* Name = "StreakTournament";
  static void Initialize();
  static base::SharedTask<> Shutdown();
  static void WarnNotRegistered();
};

}  // namespace server
