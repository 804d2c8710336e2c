#pragma once
#include <atomic>
#include <functional>
#include <memory>

#include "tests/server/support/StandInServer.h"

// The lava quest and the streak tournament of the stand-in server. All players have won the same number of levels. Each
// level is one of the quest's five steps, and gives 20 points in the race.
class StandInQuests {
 public:
  explicit StandInQuests(std::shared_ptr<StandInServer> server);
  std::atomic<int> won = 2;
  std::function<void()> synced;  // called after each answer about the quest
};
