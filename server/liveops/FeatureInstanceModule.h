#pragma once
#include <string>

#include "base/SharedTask.h"

namespace server {

// Brings IFeatureInstanceService up, before all live features, and down. Called by the package on the main thread.
class FeatureInstanceModule {
 public:
  static void Initialize();
  static base::SharedTask<> Shutdown();

  // Each sign-in may bring other instances. Heard before the features, which begin after this module.
  base::SharedTask<> InvalidateListCacheOnPostAuthentication(std::string userId, bool recovered,
                                                             base::CancellationToken session);
};

}  // namespace server
