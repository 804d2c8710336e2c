#pragma once

namespace game {

enum class RestartReason { AccountDeleted = 0, ProgressRestored = 1 };
const char* NameOf(RestartReason reason);

// Begins the game anew within the program, for another player or with progress from the cloud. What PendingLocalReset
// keeps for the next start counts then.
class GameReboot {
 public:
  static void Run(RestartReason reason);  // from everywhere, also from the middle of a level
  static bool WouldInterrupt();           // the player, in a run or with something that he has opened

  // For the start screen, when nothing of the game before is left: forgets what outlives its scenes.
  static void ResetPlayerStatics();
};

}  // namespace game
