#pragma once
#include <memory>

#include "server/core/INakamaApiService.h"

namespace game {

// The keychain outlives the game on some devices. Who installs it again begins without the session that is left there.
// Who comes from an earlier release keeps his: it leads to his account.
class FreshInstallSessionReset {
 public:
  static void NoteStart();  // at each start, before anybody can have won a level
  // Before the first sign-in. False when an old session may still be there: nobody is signed in then in this run.
  static base::SharedTask<bool> PrepareAsync(std::shared_ptr<server::INakamaApiService> api);
};

}  // namespace game
