#pragma once

namespace game {

enum class RestartReason { AccountDeleted = 0, ProgressRestored = 1 };
const char* NameOf(RestartReason reason);

// Restarts the game within the program, for another player or with progress from the cloud. The restart applies what
// PendingLocalReset keeps.
class GameReboot {
 public:
  static void Run(RestartReason reason);  // restarts at once, even in the middle of a level
  // Returns true if a restart now would end a run, or close a screen that the player uses. Returns false while the
  // player waits for the account in the loading popup, even above a run.
  static bool WouldInterrupt();

  // Called by Preload at each start and restart, after the save is loaded. Clears the player's state that outlives the
  // scenes.
  static void ResetPlayerStatics();
};

}  // namespace game
