#pragma once
#include <functional>

#include "base/SharedTask.h"

namespace server {

// Deletes the stored data on this device and synchronizes again, when OnClearLocalData is raised.
class StorageLocalDataReset {
 public:
  using Step = std::function<base::SharedTask<>()>;
  // Runs all steps, even if earlier ones have failed. Never fails; failures are logged.
  static base::FreeTask<> ClearAndResyncAsync(Step wipe, std::function<void()> reattach, Step resync);
};

}  // namespace server
