#pragma once
#include "server/core/NakamaModuleApi.h"
#include "server/offers/remoteconfig/IRemoteConfigService.h"

namespace server {

// Brings IRemoteConfigService up and down. Called by the package on the main thread: Initialize after the connection
// was made, Shutdown before it goes. Both may come again in the same run of the program.
class RemoteConfigModule : public ModuleApi<RemoteConfigModule, IRemoteConfigService> {
 public:
  static constexpr const char* Name = "RemoteConfig";
  static void Initialize();
  static base::SharedTask<> Shutdown();
};

}  // namespace server
