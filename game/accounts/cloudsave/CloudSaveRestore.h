#pragma once
#include <functional>
#include <set>
#include <string>

#include "base/SharedTask.h"
#include "game/accounts/cloudsave/CloudSaveWork.h"

namespace game {

// Brings the local progress and that of the signed-in account together: reads the account's copy of the save, and does
// what ProgressArrival decides. If that changes the local progress or the player, the game restarts.
class CloudSaveRestore {
 public:
  enum class Stage {
    Apart,     // the two are not together yet: call RunAsync again later
    LeftOpen,  // the player has not chosen a progress, and is asked again at the next start or sign-in
    InStep,
  };
  // `uploads`: sections with content that the cloud lacks.
  using Reached = std::function<void(Stage stage, const std::set<std::string>& uploads)>;

  // The storage must be synchronized with the server. If the game has to restart, waits while
  // GameReboot::WouldInterrupt returns true. Calls `reached` at each change of the stage, and before a restart.
  static base::SharedTask<> RunAsync(CloudSaveWork work, Reached reached);
  static base::SharedTask<bool> SynchronizeAsync(std::shared_ptr<server::IStorageService> storage);
};

}  // namespace game
