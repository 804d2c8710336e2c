#pragma once
#include "server/core/calls/INakamaClient.h"
#include "server/liveops/streaktournament/StreakTournamentData.h"

namespace server {

enum class StreakTournamentSyncStatus {
  Ok = 0,
  StaleCycle = 1,        // the cycle that the game has sent is over
  BlockedUnclaimed = 2,  // the player has not claimed all rewards of an earlier cycle
  OnlineRequired = 3,    // never from the server: the device is offline, so the server was not asked
};
const base::EnumNames& NamesOf(StreakTournamentSyncStatus);

struct StreakTournamentSyncInput {  // the player's progress in a cycle, as the game knows it
  std::string ContainerId = {};
  int CycleId = 0, Progress = 0, CurrentMultiplierStep = 0, LastClaimedMilestoneNum = 0;
};

struct StreakTournamentClientSyncResult {
  StreakTournamentSyncStatus Status = StreakTournamentSyncStatus::Ok;
  std::optional<StreakTournamentData> Data;
};

// Calls the server's service "StreakTournament".
class IStreakTournamentClient : public virtual INakamaClient {
 public:
  // Fails with InvalidOperation if the server's answer reports an error.
  virtual base::FreeTask<StreakTournamentClientSyncResult> SyncAsync(StreakTournamentSyncInput input,
                                                                     base::CancellationToken token = {}) = 0;
};

}  // namespace server
