#pragma once
#include <functional>
#include <string>
#include <vector>

#include "sdk/core/LogCategory.h"
#include "server/liveops/IFeatureInstanceService.h"
#include "server/liveops/PostAuthInitCoordinator.h"

namespace server {

// Implemented by a feature's service: removes its stored state if the server has no instance of the feature for the
// player.
class IEmptyOnlineSnapshotApplier {
 public:
  virtual ~IEmptyOnlineSnapshotApplier() = default;
  virtual base::FreeTask<> ApplyEmptyOnlineSnapshotAsync(base::CancellationToken token) = 0;
};

// Implemented by a feature's service: binds the containers whose state is stored on the device, for use without the
// server.
class IKeptContainersBinder {
 public:
  virtual ~IKeptContainersBinder() = default;
  virtual base::FreeTask<> BindKeptAsync(base::CancellationToken token) = 0;
};

// Where a module logs its steps after a sign-in, and which failures it can recover from.
class PostAuthModulePolicy {
 public:
  using Log = std::function<void(const std::string& text)>;
  PostAuthModulePolicy(Log logInfo, Log logWarn,
                       std::function<bool(const std::exception_ptr& error)> isRecoverableException,
                       std::function<std::string(const std::exception_ptr& error)> categorizeException);
  // The default: the module's own log, and the rules of PostAuthExceptionPolicy.
  PostAuthModulePolicy(const sdk::LogCategory* log);

  Log LogInfo, LogWarn;
  std::function<bool(const std::exception_ptr& error)> IsRecoverableException;
  std::function<std::string(const std::exception_ptr& error)> CategorizeException;
};

// The steps of a live feature after a sign-in: list the player's containers, bind the service to them and sync them. A
// module fills this in after each sign-in, and passes it to PostAuthInitializationHelper.
struct PostAuthInitialization {
  std::string moduleName;  // for log lines: "Daily Rewards"
  std::string featureId;   // "daily_rewards"
  std::string userId = {};
  std::shared_ptr<IFeatureInstanceService> instances = {};  // lists the containers; null: as if the server is offline
  std::shared_ptr<FeatureInstanceAssociationCache> associations = {};
  // Binds exactly these containers; an empty list unbinds all.
  std::function<base::SharedTask<>(std::vector<FeatureInstanceContainerEntry>, base::CancellationToken)> bind = {};
  // Binds the containers whose state is stored on the device. Used if the server cannot be asked and nothing is bound.
  std::function<base::SharedTask<>(base::CancellationToken)> bindKept = {};
  std::shared_ptr<IEmptyOnlineSnapshotApplier> emptySnapshot = {};
  // Returns whether all containers are synced.
  std::function<base::SharedTask<bool>(base::CancellationToken)> syncAllAsync = {};
  std::function<int()> getContainerCount = {};  // the number of bound containers
  std::function<bool()> isCurrentUser = {};
  // Log lines with the reason why nothing is synced.
  const char* bindFailed =
      "SyncAllAsync skipped: BindContainerIds failed for feature '{}'. See preceding warning for the underlying error.";
  const char* nothingBound = "SyncAllAsync skipped: no containers are bound for feature '{}'.";
  PostAuthModulePolicy policy;
};

class PostAuthInitializationHelper {
 public:
  // Runs all steps. If the containers cannot be listed, syncs those from before, and returns NotSynced even if that
  // succeeds. If they cannot be bound, returns NotSynced without a sync. Throws failures from which `policy` cannot
  // recover.
  static base::FreeTask<PostAuthInitStatus> RunAsync(PostAuthInitialization run, base::CancellationToken token);

  // BindAsync runs all steps but the sync, for a feature with a sync of its own; syncAllAsync may be null.
  struct Binding {
    std::optional<PostAuthInitStatus> End;  // set if there is nothing to sync: the status to end with
    bool IsListed = false;  // whether the server has listed the containers; otherwise they are those from before
  };
  static base::FreeTask<Binding> BindAsync(PostAuthInitialization run, base::CancellationToken token);
};

// ---- single steps, for a feature with a sequence of its own ----

class PostAuthListFailure {
 public:
  // Returns if the preparation may continue without the list; throws otherwise.
  static void ThrowIfNotRecoverable(const sdk::Error<FeatureInstanceError>& error, const PostAuthModulePolicy& policy,
                                    const base::CancellationToken& token);
  // Does the same, and logs that there is no list.
  static void ThrowOrLogSkip(const sdk::Error<FeatureInstanceError>& error, const PostAuthModulePolicy& policy,
                             const std::string& featureId, const base::CancellationToken& token);
};

// Unbinds all containers and removes their stored state, after the server has said that the player has no instance.
class AuthoritativeEmptyOnlineSnapshot {
 public:
  enum class ApplyOutcome { Applied = 0, UnbindFailed = 1 };
  static base::FreeTask<ApplyOutcome> ApplyAsync(PostAuthInitialization run, base::CancellationToken token);
};

}  // namespace server
