#pragma once
#include "server/storage/IStorageService.h"

namespace server {

// Brings the storage up before all feature modules, and down after them. It hears by itself of sign-ins and sign-outs.
// Called by the package.
class StorageModule {
 public:
  static void Initialize();  // main thread; throws when the build has no settings for it
  // Main thread, before the feature modules end: writes what is dirty, for which the end of the program waits a little.
  static void BeginShutdown();
  static base::SharedTask<> Shutdown();

  static std::shared_ptr<IStorageService> Api();        // throws with the reason when there is none
  static std::shared_ptr<IStorageService> TryGetApi();  // none while the module is not running
};

}  // namespace server
