#pragma once
#include <optional>

#include "server/liveops/PostAuthInitCoordinator.h"
#include "server/liveops/dailyrewards/IDailyRewardsService.h"

namespace server {

struct DailyRewardsSettingsAsset {
  bool enabled = true;
  bool autoInitializeOnAuth = true;  // after each sign-in; else the game asks for it
  static const base::Record& Fields();
};

// Brings the feature up and down. Called by the package on the main thread: Initialize after the storage module,
// Shutdown before it. Both may come again in the same run of the program.
class DailyRewardsModule {
 public:
  static void Initialize();
  static base::SharedTask<> Shutdown();

  static base::SharedTask<> InitializeAfterAuthenticationAsync(std::string userId, base::CancellationToken token);
  static std::optional<PostAuthInitResult> ResultFor(const std::string& userId);  // of the latest preparation
};

}  // namespace server
