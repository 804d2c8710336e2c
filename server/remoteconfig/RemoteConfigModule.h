#pragma once
#include "server/remoteconfig/IRemoteConfigService.h"

namespace server {

// Brings IRemoteConfigService up and down. Called by the package on the main thread: Initialize after the connection
// was made, Shutdown before it goes. Both may come again in the same run of the program.
class RemoteConfigModule {
 public:
  static void Initialize();
  static base::SharedTask<> Shutdown();

  static std::shared_ptr<IRemoteConfigService> Api();        // throws with the reason when there is none
  static std::shared_ptr<IRemoteConfigService> TryGetApi();  // none when the module is off
};

}  // namespace server
