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

// What the module of a live feature does with sign-ins and resets of the storage while it runs. Held by the module; it
// hears nothing any more once it is let go.
class LiveOpsModuleLife : public std::enable_shared_from_this<LiveOpsModuleLife> {
 public:
  LiveOpsModuleLife(const sdk::LogCategory& log, PostAuthInitCoordinator::RunSequence prepare,
                    std::function<void(StorageClearReason)> storageCleared);
  ~LiveOpsModuleLife();

  void Listen(bool autoInitializeOnAuth);  // when there is somebody who signs players in
  // For the game, when the module does not do it by itself. Who asks while it is under way joins.
  base::SharedTask<> InitializeAfterAuthenticationAsync(std::string userId, base::CancellationToken token);
  std::optional<PostAuthInitResult> ResultFor(const std::string& userId) const;

  static std::function<bool()> IsCurrentUser(std::string userId);

 private:
  base::SharedTask<> OnPostAuthentication(std::string userId, bool recovered, base::CancellationToken session);
  void OnStorageCleared(StorageClearReason reason);
  base::SharedTask<> PrepareInBackground(std::string userId, base::CancellationToken session);

  const sdk::LogCategory& log_;
  const std::function<void(StorageClearReason)> storageCleared_;
  const std::shared_ptr<PostAuthInitCoordinator> coordinator_;
};

// Whether a feature that could not be synced after a sign-in goes on with what it has. The codes of all live features
// have these two names.
template <class Code>
bool ShouldSwallowSyncFailure(const sdk::Error<Code>& error) {
  if (error.GetCode() == Code::NotReady) return true;
  if (error.GetCode() != Code::RequestFailed) return false;
  const auto causes = base::EnumerateExceptions(error.Exception());
  return causes.empty() || std::ranges::any_of(causes, PostAuthExceptionPolicy::IsRecoverable);
}

}  // namespace server
