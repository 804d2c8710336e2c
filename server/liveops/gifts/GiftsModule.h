#pragma once
#include <string>

#include "base/SharedTask.h"

namespace server {

// Brings IGiftsService up and down. Called by the package on the main thread.
class GiftsModule {
 public:
  static void Initialize();
  static base::SharedTask<> Shutdown();

  static bool AutoFetchPendingGiftsOnAuth();
  static void SetAutoFetchPendingGiftsOnAuth(bool isOn);  // for the game: from the next sign-in on
  // Nothing happens when this player is no longer signed in; who asks while a fetch for him runs joins it.
  static base::SharedTask<> FetchPendingGiftsAfterAuthAsync(std::string expectedUserId, base::CancellationToken token);
};

}  // namespace server
