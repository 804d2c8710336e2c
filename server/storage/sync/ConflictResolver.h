#pragma once
#include <map>
#include <optional>
#include <vector>

#include "base/SharedTask.h"
#include "server/storage/SyncedStorageSerializer.h"

namespace server {

enum class ConflictResolution { UseLocal = 0, UseRemote = 1, UseMerged = 2 };
const base::EnumNames& NamesOf(ConflictResolution);
enum class ConflictSource { Sync = 0, Flush = 1, Delete = 2 };  // the operation that has found the conflict
enum class AutoResolveCase { AncestorFastForward = 0 };         // only the server's copy has changed

// Two differing copies of one object.
struct ConflictInfo {
  std::string Key;
  StorageObjectRef LocalObject = {}, RemoteObject = {};
  std::int64_t LocalSequence = 0, RemoteSequence = 0, RemoteUpdatedAtUnix = 0;
  // Set if only the server's copy has changed. The resolver may still choose the local copy.
  std::optional<server::AutoResolveCase> AutoResolveCase = {};
  ConflictSource Source = ConflictSource::Sync;
  bool IsPendingDelete = false;  // always false for now: the storage never deletes a single object
  bool IsAutoResolved() const { return AutoResolveCase.has_value(); }
};

class ConflictDecision {
 public:
  ConflictDecision() = default;  // an unset decision is ignored
  ConflictDecision(ConflictResolution resolution, StorageObjectRef mergedObject = nullptr, bool abortsDelete = false)
      : Resolution(resolution), MergedObject(std::move(mergedObject)), AbortsDelete(abortsDelete), isSet_(true) {}
  bool IsSet() const { return isSet_; }
  std::string ToString() const;  // "UseMerged(Wallet)"

  ConflictResolution Resolution = ConflictResolution::UseLocal;
  // For UseMerged: an object of the same class; may be one of the conflict's copies.
  StorageObjectRef MergedObject = nullptr;
  bool AbortsDelete = false;  // only for a conflict with IsPendingDelete

 private:
  bool isSet_ = false;
};

// Both copies of one key's object; either may be null.
struct StorageCopies {
  std::string Key = {};
  StorageObjectRef Local = {}, Remote = {};
  std::int64_t RemoteSequence = 0, RemoteUpdatedAtUnix = 0;
};

// Access to further objects for a resolver whose decision depends on more than the two copies. Valid until the resolver
// has answered or was cancelled.
class IConflictSnapshot {
 public:
  virtual ~IConflictSnapshot() = default;
  // Also works for objects without a conflict. The server's copy is available only if its row was read for this
  // decision and this build can read it.
  virtual base::SharedTask<StorageCopies> GetCopiesAsync(StorageType type, base::CancellationToken token = {}) = 0;
};

// Decides for the game when two devices of an account have different data. Provide one through StorageTypeRegistry.
// It must be thread-safe.
class IConflictResolver {
 public:
  using Conflicts = std::vector<ConflictInfo>;
  using Decisions = std::map<std::string, ConflictDecision>;  // by key
  virtual ~IConflictResolver() = default;

  // Returns a decision for each key; the server's copy wins for keys without one. Do not save anything through the
  // storage inside Resolve: the storage waits for the answer, and refuses such calls.
  virtual base::FreeTask<Decisions> Resolve(Conflicts conflicts, std::shared_ptr<IConflictSnapshot> snapshot,
                                            base::CancellationToken token) = 0;
};

// Optional interface of a resolver that can protect a copy. In a conflict and in AdoptRemoteAsync, the storage calls
// AllowsOverwrite before `incoming` replaces `current`, unless `incoming` is a merged copy. If the result is false,
// `current` stays. If AllowsOverwrite refuses both directions in a conflict, the storage ignores it: the copy that the
// resolver has chosen replaces the other one.
class IStorageWriteGuard {
 public:
  virtual ~IStorageWriteGuard() = default;
  virtual bool AllowsOverwrite(IStorageObject& incoming, IStorageObject& current) = 0;
};

// Optional interface of a resolver that is notified of applied resolutions, one call after another, once the storage is
// synchronized.
class IConflictResolutionObserver {
 public:
  using Conflicts = IConflictResolver::Conflicts;
  using Resolutions = std::map<std::string, ConflictResolution>;  // by key
  virtual ~IConflictResolutionObserver() = default;
  virtual base::FreeTask<> OnConflictResolutionApplied(Conflicts conflicts, Resolutions resolutions,
                                                       base::CancellationToken token) = 0;
};

struct DefaultConflictResolvers {
  // Returns the same resolution for all conflicts that are not resolved automatically.
  static IConflictResolver::Decisions AnswerRealConflicts(const IConflictResolver::Conflicts& conflicts,
                                                          ConflictResolution resolution);
};

// Always chooses the server's copy.
class RemoteConflictResolver : public IConflictResolver {
 public:
  base::FreeTask<Decisions> Resolve(Conflicts conflicts, std::shared_ptr<IConflictSnapshot>,
                                    base::CancellationToken) override {
    co_return DefaultConflictResolvers::AnswerRealConflicts(conflicts, ConflictResolution::UseRemote);
  }
};

}  // namespace server
