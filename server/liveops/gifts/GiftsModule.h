#pragma once
#include <string>

#include "base/SharedTask.h"

namespace server {

// Registers and removes IGiftsService. NakamaPackage calls Initialize on the main thread, and Shutdown on any thread.
class GiftsModule {
 public:
  static void Initialize();
  static base::FreeTask<> Shutdown();

  // Fetches the gifts, and raises IGiftsService::OnPendingGiftsAfterAuth if there are any. Does nothing if this player
  // is no longer signed in. If a fetch for this player is already running, waits for it instead of starting another
  // one.
  static base::FreeTask<> FetchPendingGiftsAfterAuthAsync(std::string expectedUserId, base::CancellationToken token);

  // ---- for callers outside this game ----
  static bool AutoFetchPendingGiftsOnAuth();
  // Call to switch the fetch after sign-ins on or off; applies from the next sign-in.
  static void SetAutoFetchPendingGiftsOnAuth(bool isOn);
};

}  // namespace server
