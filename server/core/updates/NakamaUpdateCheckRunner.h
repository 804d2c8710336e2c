#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "server/core/INakamaServer.h"
#include "server/core/NakamaInitEventArgs.h"
#include "server/core/settings/NakamaSettingsAsset.h"
#include "server/core/updates/UpdateCheckCache.h"

namespace server {

// Checks at the start whether the server still supports this version. If the player should or must update, calls the
// resolver, with which the game tells the player (IUpdateCheckResolver). The authentication handler checks only if the
// game has registered a resolver. An Outcome is the result with which the start ends, or empty if it continues. Main
// thread only.
class NakamaUpdateCheckRunner : public std::enable_shared_from_this<NakamaUpdateCheckRunner> {
 public:
  using Outcome = std::optional<NakamaInitEventArgs>;
  using Resolver = std::shared_ptr<IUpdateCheckResolver>;
  NakamaUpdateCheckRunner(std::shared_ptr<INakamaServer> server, std::shared_ptr<const NakamaSettingsAsset> settings);

  // Both tasks also end cancelled if the game's resolver cancels its task about a recommended update.
  base::SharedTask<Outcome> RunLiveCheckAsync(Resolver resolver, base::CancellationToken token);
  base::SharedTask<Outcome> ConsumeCachedAsync(Resolver resolver, UpdateCheckCacheEntry entry,
                                               base::CancellationToken token = {});
  // The resolver is called only once about a forced update, since its message stays on the screen. Call this after a
  // sign-out: the next forced update then calls the resolver again.
  void ReleaseForcedUpdateWall();
  // Empty for a platform without update checks.
  static std::optional<MobilePlatform> TryResolvePlatform(const std::string& name);

 private:
  base::SharedTask<Outcome> FallBackToCacheAfterRpcFailureAsync(Resolver resolver, std::string version,
                                                                std::exception_ptr failure);
  base::SharedTask<Outcome> ResolveAsync(Resolver resolver, UpdateCheckResponse response, base::CancellationToken token,
                                         const char* whenItThrows);
  NakamaInitEventArgs StartForcedUpdateResolver(const Resolver& resolver, const UpdateCheckResponse& response);
  static base::SharedTask<> ResolveForcedUpdateInBackgroundAsync(Resolver resolver, UpdateCheckResponse response);
  NakamaInitEventArgs BuildUpdateRequiredArgs(const UpdateCheckResponse& response) const;

  const std::shared_ptr<INakamaServer> server_;
  const std::shared_ptr<const NakamaSettingsAsset> settings_;
  std::optional<std::string> forcedUpdateResolverUrl_;  // set from the first forced update until the release
};

}  // namespace server
