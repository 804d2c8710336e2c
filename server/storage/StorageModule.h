#pragma once
#include "server/core/NakamaModuleApi.h"
#include "server/storage/IStorageService.h"

namespace server {

// Brings the storage up before all feature modules, and down after them. It hears by itself of sign-ins and sign-outs.
// Called by the package.
class StorageModule : public ModuleApi<StorageModule, IStorageService> {
 public:
  static constexpr const char* Name = "Storage";
  static void Initialize();  // main thread; throws when the build has no settings for it
  // Main thread, before the feature modules end: writes what is dirty, for which the end of the program waits a little.
  static void BeginShutdown();
  static base::SharedTask<> Shutdown();
};

}  // namespace server
