#pragma once
#include "server/core/NakamaModuleApi.h"
#include "server/storage/IStorageService.h"

namespace server {

// Starts the storage before all feature modules, and ends it after them. Subscribes to sign-ins and sign-outs. Called
// by NakamaPackage.
class StorageModule : public ModuleApi<StorageModule, IStorageService> {
 public:
  static constexpr const char* Name = "Storage";
  static void Initialize();  // main thread only; throws if the build has no settings for the storage
  // Starts to save dirty objects on the device and the server, if the settings allow it. The end of the program waits
  // for this for a limited time. Call on the main thread, before the feature modules end.
  static void BeginShutdown();
  static base::FreeTask<> Shutdown();
};

}  // namespace server
