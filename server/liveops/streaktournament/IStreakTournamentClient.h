#pragma once
#include "server/core/calls/INakamaClient.h"
#include "server/liveops/streaktournament/StreakTournamentData.h"

namespace server {

enum class StreakTournamentSyncStatus {
  Ok = 0,
  StaleCycle = 1,        // what the game sent is over
  BlockedUnclaimed = 2,  // an earlier race still has rewards to claim
  OnlineRequired = 3,    // the server was not asked; the others are its numbers
};
const base::EnumNames& NamesOf(StreakTournamentSyncStatus);

struct StreakTournamentSyncInput {  // the race as the game has it
  std::string ContainerId = {};
  int CycleId = 0, Progress = 0, CurrentMultiplierStep = 0, LastClaimedMilestoneNum = 0;
};

struct StreakTournamentClientSyncResult {
  StreakTournamentSyncStatus Status = StreakTournamentSyncStatus::Ok;
  std::optional<StreakTournamentData> Data;
};

// The calls of the server's service "StreakTournament".
class IStreakTournamentClient : public virtual INakamaClient {
 public:
  // Fails with InvalidOperation when the server has failed.
  virtual base::SharedTask<StreakTournamentClientSyncResult> SyncAsync(StreakTournamentSyncInput input,
                                                                       base::CancellationToken token = {}) = 0;
};

}  // namespace server
