#pragma once
#include <map>
#include <vector>

#include "base/SharedTask.h"
#include "server/storage/SyncedStorageSerializer.h"

namespace server {

enum class ConflictResolution { UseLocal = 0, UseRemote = 1, UseMerged = 2 };
const base::EnumNames& NamesOf(ConflictResolution);
enum class ConflictSource { Sync = 0, Flush = 1 };

// Two copies of one object that differ.
struct ConflictInfo {
  std::string Key;
  StorageObjectRef LocalObject, RemoteObject;
  std::int64_t RemoteSequence = 0, RemoteUpdatedAtUnix = 0;
  bool IsAutoResolved = false;  // only the server has moved on: its copy is taken unless somebody objects
  ConflictSource Source = ConflictSource::Sync;
};
struct ConflictDecision {
  ConflictResolution Resolution = ConflictResolution::UseRemote;
  StorageObjectRef MergedObject = nullptr;  // of the same class, for UseMerged
};

// How a game has its say when two devices of an account disagree. From any thread.
class IConflictResolver {
 public:
  using Conflicts = std::vector<ConflictInfo>;
  using Decisions = std::map<std::string, ConflictDecision>;  // by key
  virtual ~IConflictResolver() = default;

  // For a key that is missing in the answer the server's copy is taken.
  virtual base::SharedTask<Decisions> Resolve(Conflicts conflicts, base::CancellationToken token) = 0;
  // The last word: a decision is turned round when only the other direction is allowed.
  virtual bool AllowsOverwrite(IStorageObject& /*incoming*/, IStorageObject& /*current*/) { return true; }
  // Told once everything has been carried out, one after another.
  virtual base::SharedTask<> OnConflictResolutionApplied(Conflicts, Decisions, base::CancellationToken) { co_return; }
};

// Takes the server's copy, always.
class RemoteConflictResolver : public IConflictResolver {
 public:
  base::SharedTask<Decisions> Resolve(Conflicts, base::CancellationToken) override { co_return {}; }
};

}  // namespace server
