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

  // Clears the cached list, since each sign-in may bring other instances. Subscribed before the features, which are
  // initialized after this module.
  base::SharedTask<> InvalidateListCacheOnPostAuthentication(std::string userId, bool recovered,
                                                             base::CancellationToken session);
};

}  // namespace server
