#pragma once
#include <cstdint>
#include <functional>

#include "app/Script.h"

namespace app {

void CheckCommand(const Line& line);  // throws when there is no such command

// Where a run is. It outlives the processes that play it, one for each start of the game.
struct Progress {
  std::size_t line = 0;  // an index
  int starts = 0;
  bool goesOn = false;  // the process ended on purpose; the next one begins at this line
  std::int64_t date = 0;
};

// Plays up to the end of the script, or ends the process where the game starts anew. 0 when every expectation held.
int PlayScript(const Script& script, Progress& progress, const std::function<void()>& startGame);

}  // namespace app
