#pragma once
#include <memory>

#include "base/SharedTask.h"
#include "sdk/core/PackageRegistry.h"

namespace server {

class PackageRegistryExtensions {
 public:
  // ---- for callers outside this game ----
  // Ends when `registry` has tried to start all packages, or is cancelled with `token`. Main thread only.
  static base::FreeTask<> WhenAllPackagesInitializedAsync(std::shared_ptr<sdk::PackageRegistry> registry,
                                                          base::CancellationToken token = {});
};

}  // namespace server
