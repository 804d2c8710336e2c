#pragma once
#include <memory>

#include "server/core/INakamaApiService.h"

namespace game {

// On some devices the keychain outlives the game. A player who installs the game again begins without the session that
// is left there. A player who updates from an earlier release keeps the session, which leads to the player's account.
class FreshInstallSessionReset {
 public:
  static void NoteStart();  // call it at each start, before a level can be won
  // Call it before the first sign-in. Returns false if an old session may still be there: do not sign in until the next
  // start of the program.
  static base::SharedTask<bool> PrepareAsync(std::shared_ptr<server::INakamaApiService> api);
};

}  // namespace game
