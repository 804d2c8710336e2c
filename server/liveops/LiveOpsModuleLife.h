#pragma once
#include <algorithm>
#include <functional>
#include <memory>
#include <string>

#include "sdk/core/LogCategory.h"
#include "server/liveops/LiveOpsRetry.h"
#include "server/liveops/PostAuthInitCoordinator.h"
#include "server/liveops/PostAuthInitialization.h"
#include "server/storage/StorageSignals.h"

namespace server {

// What the module of a live feature does with sign-ins and resets of the storage while it runs. Held by the module.
class LiveOpsModuleLife : public std::enable_shared_from_this<LiveOpsModuleLife> {
 public:
  // `storageCleared` says whether the player is to be prepared anew after a reset of his data. The announcement is for
  // the log, with the player's id in its gap.
  LiveOpsModuleLife(const sdk::LogCategory& log, PostAuthInitCoordinator::RunSequence prepare,
                    std::function<bool(StorageClearReason)> storageCleared,
                    const char* announcement = "Post-auth: syncing for user {}");
  ~LiveOpsModuleLife();

  void Listen(bool autoInitializeOnAuth);  // when there is somebody who signs players in
  void Stop();                             // hears nothing any more; a preparation under way may keep it alive
  // For the game, when the module does not do it by itself. Who asks while it is under way joins.
  base::SharedTask<> InitializeAfterAuthenticationAsync(std::string userId, base::CancellationToken token);
  std::optional<PostAuthInitResult> ResultFor(const std::string& userId) const;

  static std::function<bool()> IsCurrentUser(std::string userId);  // whether he is still signed in

 private:
  base::SharedTask<> OnPostAuthentication(std::string userId, bool recovered, base::CancellationToken session);
  void OnStorageCleared(StorageClearReason reason);
  base::SharedTask<> PrepareInBackground(std::string userId, base::CancellationToken session);

  const sdk::LogCategory& log_;
  const std::function<bool(StorageClearReason)> storageCleared_;
  const char* const announcement_;
  const std::shared_ptr<PostAuthInitCoordinator> coordinator_;
};

// After a sign-in a feature that could not be synced goes on with what it has when the network is to blame. The codes
// of all live features have these two names.
template <class Code>
bool ShouldSwallowSyncFailure(const sdk::Error<Code>& error) {
  if (error.GetCode() == Code::NotReady) return true;
  const auto causes = base::EnumerateExceptions(error.Exception());
  return error.GetCode() == Code::RequestFailed &&
         (causes.empty() || std::ranges::any_of(causes, PostAuthExceptionPolicy::IsRecoverable));
}

template <class Code>
void ThrowOrLogSyncFailure(const sdk::Error<Code>& error, const sdk::LogCategory& log,
                           const char* skipped = "Post-auth SyncAllAsync skipped ({}): {}",
                           const char* failed = "Post-auth SyncAllAsync failed ({}): {}") {
  if (!ShouldSwallowSyncFailure(error)) {
    if (error.Exception()) std::rethrow_exception(error.Exception());
    throw base::InvalidOperation(base::Format(failed, base::NameOf(error.GetCode()), error.Message()));
  }
  log.Warn(skipped, base::NameOf(error.GetCode()), error.Describe());
}

}  // namespace server
