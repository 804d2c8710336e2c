#pragma once
#include "server/core/NakamaModuleApi.h"
#include "server/offers/remoteconfig/IRemoteConfigService.h"

namespace server {

// Registers and removes IRemoteConfigService. NakamaPackage calls Initialize on the main thread, after it has created
// INakamaServer, and Shutdown on any thread, before it removes INakamaServer. Both may be called again in the same run
// of the program.
class RemoteConfigModule : public ModuleApi<RemoteConfigModule, IRemoteConfigService> {
 public:
  static constexpr const char* Name = "RemoteConfig";
  static void Initialize();
  static base::FreeTask<> Shutdown();
};

}  // namespace server
