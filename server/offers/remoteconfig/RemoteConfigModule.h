#pragma once
#include "server/core/NakamaModuleApi.h"
#include "server/offers/remoteconfig/IRemoteConfigService.h"

namespace server {

// Registers and removes IRemoteConfigService. NakamaPackage calls Initialize and Shutdown on the main thread:
// Initialize after the connection was created, Shutdown before it is removed. Both may be called again in the same run
// of the program.
class RemoteConfigModule : public ModuleApi<RemoteConfigModule, IRemoteConfigService> {
 public:
  static constexpr const char* Name = "RemoteConfig";
  static void Initialize();
  static base::SharedTask<> Shutdown();
};

}  // namespace server
