#pragma once
#include <map>
#include <optional>
#include <vector>

#include "base/SharedTask.h"
#include "server/storage/SyncedStorageSerializer.h"

namespace server {

enum class ConflictResolution { UseLocal = 0, UseRemote = 1, UseMerged = 2 };
const base::EnumNames& NamesOf(ConflictResolution);
enum class ConflictSource { Sync = 0, Flush = 1, Delete = 2 };  // what has found it
enum class AutoResolveCase { AncestorFastForward = 0 };         // only the server has moved on

// Two copies of one object that differ.
struct ConflictInfo {
  std::string Key;
  StorageObjectRef LocalObject = {}, RemoteObject = {};
  std::int64_t LocalSequence = 0, RemoteSequence = 0, RemoteUpdatedAtUnix = 0;
  std::optional<server::AutoResolveCase> AutoResolveCase = {};  // the server's copy is taken unless somebody objects
  ConflictSource Source = ConflictSource::Sync;
  bool IsPendingDelete = false;  // of the key that is to be deleted
  bool IsAutoResolved() const { return AutoResolveCase.has_value(); }
};

class ConflictDecision {
 public:
  ConflictDecision() = default;  // none: such an answer is ignored
  ConflictDecision(ConflictResolution resolution, StorageObjectRef mergedObject = nullptr, bool abortsDelete = false)
      : Resolution(resolution), MergedObject(std::move(mergedObject)), AbortsDelete(abortsDelete), isSet_(true) {}
  bool IsSet() const { return isSet_; }
  std::string ToString() const;  // "UseMerged(Wallet)"

  ConflictResolution Resolution = ConflictResolution::UseLocal;
  StorageObjectRef MergedObject = nullptr;  // of the same class, for UseMerged; may be one of the conflict's copies
  bool AbortsDelete = false;                // only for a conflict with IsPendingDelete

 private:
  bool isSet_ = false;
};

// One key's two copies; either may be none.
struct StorageCopies {
  std::string Key = {};
  StorageObjectRef Local = {}, Remote = {};
  std::int64_t RemoteSequence = 0, RemoteUpdatedAtUnix = 0;
};

// For a resolver that decides by more than the two copies. Until it has answered, or was given up.
class IConflictSnapshot {
 public:
  virtual ~IConflictSnapshot() = default;
  // Also of objects that are in no conflict; the server's copy only when its row was read for this decision, and can be
  // read by this build.
  virtual base::SharedTask<StorageCopies> GetCopiesAsync(StorageType type, base::CancellationToken token = {}) = 0;
};

// How a game has its say when two devices of an account disagree: give one to the StorageTypeRegistry. From any thread.
class IConflictResolver {
 public:
  using Conflicts = std::vector<ConflictInfo>;
  using Decisions = std::map<std::string, ConflictDecision>;  // by key
  virtual ~IConflictResolver() = default;

  // For a key that is missing in the answer the server's copy is taken. The storage waits for it, so a resolver
  // that saves something meanwhile is refused.
  virtual base::SharedTask<Decisions> Resolve(Conflicts conflicts, std::shared_ptr<IConflictSnapshot> snapshot,
                                              base::CancellationToken token) = 0;
};

// A resolver that also derives from this has the last word: a decision is turned round when only the other direction is
// allowed.
class IStorageWriteGuard {
 public:
  virtual ~IStorageWriteGuard() = default;
  virtual bool AllowsOverwrite(IStorageObject& incoming, IStorageObject& current) = 0;
};

// A resolver that also derives from this is told what was carried out, one after another, once the storage is
// synchronized.
class IConflictResolutionObserver {
 public:
  using Conflicts = IConflictResolver::Conflicts;
  using Resolutions = std::map<std::string, ConflictResolution>;  // by key
  virtual ~IConflictResolutionObserver() = default;
  virtual base::SharedTask<> OnConflictResolutionApplied(Conflicts conflicts, Resolutions resolutions,
                                                         base::CancellationToken token) = 0;
};

struct DefaultConflictResolvers {
  // The same for all that are not decided already.
  static IConflictResolver::Decisions AnswerRealConflicts(const IConflictResolver::Conflicts& conflicts,
                                                          ConflictResolution resolution);
};

// Takes the server's copy, always.
class RemoteConflictResolver : public IConflictResolver {
 public:
  base::SharedTask<Decisions> Resolve(Conflicts conflicts, std::shared_ptr<IConflictSnapshot>,
                                      base::CancellationToken) override {
    co_return DefaultConflictResolvers::AnswerRealConflicts(conflicts, ConflictResolution::UseRemote);
  }
};

}  // namespace server
