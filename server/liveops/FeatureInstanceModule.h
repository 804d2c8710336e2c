#pragma once
#include <string>

#include "base/SharedTask.h"

namespace server {

// Registers IFeatureInstanceService before the live features start, and removes it at the shutdown. NakamaPackage calls
// Initialize on the main thread, and Shutdown on any thread.
class FeatureInstanceModule {
 public:
  static void Initialize();
  static base::SharedTask<> Shutdown();

  // Clears the cached list of instances after each sign-in. This module subscribes before the live features, so that
  // they get the new list.
  base::SharedTask<> InvalidateListCacheOnPostAuthentication(std::string userId, bool recovered,
                                                             base::CancellationToken session);
};

}  // namespace server
