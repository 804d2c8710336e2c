#pragma once
#include <mutex>

#include "server/storage/IStorageService.h"
#include "server/storage/ISyncedStorageClient.h"

namespace server {

// Where the content of an object came from.
enum class LoadSource {
  Local = 0,  // also by this device's own writes
  Server = 1,
  DefaultNoServerData = 2,  // the server has none, or never will
  DefaultUnresolved = 3,    // the server was not asked
  DefaultRemoteFailedOnLoad = 4,
};

// What the storage remembers of an object as long as it lives. From any thread.
class StorageObjectNotes {
 public:
  void Record(LoadSource source, LoadStatus status);
  void Replace(LoadSource source);  // the status stays
  // The same when it is still one of the two that wait for the server.
  void ReplaceIfUnresolved(LoadSource source);

  LoadSource Source() const;
  LoadStatus Status() const;
  double SecondsSinceRecorded() const;

  // Of an object that was only made to look at what the server has.
  struct PreviewOf {
    SyncedStorageObject Row;
    std::string UserId;
  };
  void SetPreview(PreviewOf preview);
  std::optional<PreviewOf> Preview() const;
  std::atomic<bool> IsOfAnotherAccount = false;  // read with its session
  std::atomic<int> Adoption = 0;                 // the number of its latest one, see StorageCore

  // Beside the object's AncestorHash, in its file, too, and with its lock held: the hash of that version with what the
  // server wanted changed in it, when this copy began with that. Another device may have told the server so.
  std::string AncestorOverrideHash;

  // A new default is remembered by its hash: while it is untouched it is nothing that the player made.
  static void RememberDefault(IStorageObject& object);
  static bool IsUntouchedDefault(IStorageObject& object);

 private:
  void SetSource(LoadSource source);  // with the lock held
  mutable std::mutex mutex_;
  LoadSource source_ = LoadSource::Local;
  LoadStatus status_ = LoadStatus::Success;
  double recordedAt_ = -1e18;
  std::string hashAsDefault_;
  std::optional<PreviewOf> preview_;
};

}  // namespace server
