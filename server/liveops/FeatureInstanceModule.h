#pragma once
#include "base/SharedTask.h"

namespace server {

// Brings IFeatureInstanceService up, before all live features, and down. Called by the package on the main thread.
class FeatureInstanceModule {
 public:
  static void Initialize();
  static base::SharedTask<> Shutdown();
};

}  // namespace server
