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
  bool goesOn = false;  // the process has ended as planned; the next one continues at `line`
  std::int64_t date = 0;
};

// Plays to the end of the script, or ends the process where the game restarts. Returns 0 if all expectations held.
int PlayScript(const Script& script, Progress& progress, const std::function<void()>& startGame);

}  // namespace app
