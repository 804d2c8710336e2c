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

// Subscribes to sign-ins and storage resets while a live feature's module runs. Owned by the module.
class LiveOpsModuleLife : public std::enable_shared_from_this<LiveOpsModuleLife> {
 public:
  // `storageCleared` is called before and after a sign-out clears the storage, and after a reset of the local data.
  // After a reset, it returns whether to prepare the player's state again. `announcement` is a log text with a gap for
  // the player's id.
  LiveOpsModuleLife(const sdk::LogCategory& log, PostAuthInitCoordinator::RunSequence prepare,
                    std::function<bool(StorageClearReason)> storageCleared,
                    const char* announcement = "Post-auth: syncing for user {}");
  ~LiveOpsModuleLife();

  void Listen(bool autoInitializeOnAuth);  // subscribes; does nothing without an INakamaApiService
  void Stop();                             // unsubscribes; a preparation under way may keep this object alive
  // Prepares the feature. Call it if the module does not do so by itself. A call during a preparation joins it.
  base::SharedTask<> InitializeAfterAuthenticationAsync(std::string userId, base::CancellationToken token);
  std::optional<PostAuthInitResult> ResultFor(const std::string& userId) const;

  // Returns a function that tells whether this player is still signed in.
  static std::function<bool()> IsCurrentUser(std::string userId);

 private:
  base::SharedTask<> OnPostAuthentication(std::string userId, bool recovered, base::CancellationToken session);
  void OnStorageCleared(StorageClearReason reason);
  base::FreeTask<> PrepareInBackground(std::string userId, base::CancellationToken session);

  const sdk::LogCategory& log_;
  const std::function<bool(StorageClearReason)> storageCleared_;
  const char* const announcement_;
  const std::shared_ptr<PostAuthInitCoordinator> coordinator_;
};

// Whether a failed sync after a sign-in may be ignored because the network is to blame; the feature then continues with
// its stored state. Every live feature's codes include NotReady and RequestFailed.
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
