#pragma once
#include <functional>
#include <string>
#include <vector>

#include "sdk/core/LogCategory.h"
#include "server/liveops/IFeatureInstanceService.h"
#include "server/liveops/PostAuthInitCoordinator.h"

namespace server {

// A feature's service, which forgets what it keeps when the server has no instance of the feature for the player.
class IEmptyOnlineSnapshotApplier {
 public:
  virtual ~IEmptyOnlineSnapshotApplier() = default;
  virtual base::SharedTask<> ApplyEmptyOnlineSnapshotAsync(base::CancellationToken token) = 0;
};

// The same service, which goes on without the server with the containers whose state the device keeps.
class IKeptContainersBinder {
 public:
  virtual ~IKeptContainersBinder() = default;
  virtual base::SharedTask<> BindKeptAsync(base::CancellationToken token) = 0;
};

// Where a module writes what it does after a sign-in, and which failures it can live with.
class PostAuthModulePolicy {
 public:
  using Log = std::function<void(const std::string& text)>;
  PostAuthModulePolicy(Log logInfo, Log logWarn,
                       std::function<bool(const std::exception_ptr& error)> isRecoverableException,
                       std::function<std::string(const std::exception_ptr& error)> categorizeException);
  // The usual one: the module's own log, and what PostAuthExceptionPolicy says.
  PostAuthModulePolicy(const sdk::LogCategory* log);

  Log LogInfo, LogWarn;
  std::function<bool(const std::exception_ptr& error)> IsRecoverableException;
  std::function<std::string(const std::exception_ptr& error)> CategorizeException;
};

// What a live feature does after a sign-in: asks which containers the player has, binds its service to them and syncs
// them. A module fills it in and gives it to its PostAuthInitCoordinator as the sequence to run.
struct PostAuthInitialization {
  std::string moduleName;  // for the log: "Daily Rewards"
  std::string featureId;   // "daily_rewards"
  std::string userId = {};
  std::shared_ptr<IFeatureInstanceService> instances = {};  // none: what is bound already is synced
  std::shared_ptr<FeatureInstanceAssociationCache> associations = {};
  // Exactly these from now on; an empty list leaves none.
  std::function<base::SharedTask<>(std::vector<FeatureInstanceContainerEntry>, base::CancellationToken)> bind = {};
  // When the server cannot be asked and nothing is bound: the containers whose state the device keeps.
  std::function<base::SharedTask<>(base::CancellationToken)> bindKept = {};
  std::shared_ptr<IEmptyOnlineSnapshotApplier> emptySnapshot = {};
  std::function<base::SharedTask<bool>(base::CancellationToken)> syncAllAsync = {};  // whether all are synced
  std::function<int()> getContainerCount = {};                                       // that are bound
  std::function<bool()> isCurrentUser = {};
  // Why it does not sync, for the log.
  const char* bindFailed =
      "SyncAllAsync skipped: BindContainerIds failed for feature '{}'. See preceding warning for the underlying error.";
  const char* nothingBound = "SyncAllAsync skipped: no containers are bound for feature '{}'.";
  PostAuthModulePolicy policy;
};

class PostAuthInitializationHelper {
 public:
  // Failures of the network are logged and end as NotSynced; others end the run.
  static base::SharedTask<PostAuthInitStatus> RunAsync(PostAuthInitialization run, base::CancellationToken token);

  // All of that but the sync, for a feature that syncs in a way of its own and needs no syncAllAsync.
  struct Binding {
    std::optional<PostAuthInitStatus> End;  // how the run ends, when there is nothing to sync
    bool IsListed = false;                  // by the server; else they are the containers from before
  };
  static base::SharedTask<Binding> BindAsync(PostAuthInitialization run, base::CancellationToken token);
};

// ---- the pieces, for a feature with a sequence of its own ----

class PostAuthListFailure {
 public:
  // Returns when the run may go on without the list.
  static void ThrowIfNotRecoverable(const sdk::Error<FeatureInstanceError>& error, const PostAuthModulePolicy& policy,
                                    const base::CancellationToken& token);
  static void ThrowOrLogSkip(const sdk::Error<FeatureInstanceError>& error, const PostAuthModulePolicy& policy,
                             const std::string& featureId, const base::CancellationToken& token);
};

// The server has said that the player has no instance of a feature: nothing old may stay.
class AuthoritativeEmptyOnlineSnapshot {
 public:
  enum class ApplyOutcome { Applied = 0, UnbindFailed = 1 };
  static base::SharedTask<ApplyOutcome> ApplyAsync(PostAuthInitialization run, base::CancellationToken token);
};

}  // namespace server
