#pragma once
#include <functional>

#include "base/SharedTask.h"

namespace server {

// A new start of the stored data, as the player or a tester wants it.
class StorageLocalDataReset {
 public:
  using Step = std::function<base::SharedTask<>()>;
  // Each step is taken, whatever became of those before. Never fails; the log tells what has.
  static base::SharedTask<> ClearAndResyncAsync(Step wipe, std::function<void()> reattach, Step resync);
};

}  // namespace server
