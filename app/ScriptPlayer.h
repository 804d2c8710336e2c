#pragma once
#include <cstdint>
#include <functional>

#include "app/Script.h"

namespace app {

void CheckCommand(const Line& line);  // throws if the command is unknown, or has too few or too many words

// The progress of a run, shared by its processes; each start of the game is a process.
struct Progress {
  std::size_t line = 0;  // index of the next line
  int starts = 0;
  bool goesOn = false;    // the process has ended as planned; the next one continues at `line`
  std::int64_t date = 0;  // simulated date at which the next process begins; a value of base::Date::Ticks
};

// Plays the script to its end or to the first line that fails. Returns 0 if no line failed. Where the script restarts
// or kills the game, the function sets `progress.goesOn` and ends the process instead of returning.
int PlayScript(const Script& script, Progress& progress, const std::function<void()>& startGame);

}  // namespace app
