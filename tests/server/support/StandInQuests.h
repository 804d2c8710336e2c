#pragma once
#include <atomic>
#include <functional>
#include <memory>

#include "tests/server/support/StandInServer.h"

// The lava quest and the streak tournament of the stand-in server. Everybody has won the same levels: each is a step of
// the quest, which has five, and 20 points of the race.
class StandInQuests {
 public:
  explicit StandInQuests(std::shared_ptr<StandInServer> server);
  std::atomic<int> won = 2;
  std::function<void()> synced;  // after each answer about the quest
};
