#pragma once

namespace game {

enum class RestartReason { AccountDeleted = 0, ProgressRestored = 1 };
const char* NameOf(RestartReason reason);

// Restarts the game within the program, for another player or with progress from the cloud. The restart applies what
// PendingLocalReset keeps.
class GameReboot {
 public:
  static void Run(RestartReason reason);  // may be called at any time, even in the middle of a level
  static bool WouldInterrupt();           // true during a run, and while the player has a screen or popup open

  // Called by the start screen when nothing of the former game is left. Clears state that outlives the scenes.
  static void ResetPlayerStatics();
};

}  // namespace game
