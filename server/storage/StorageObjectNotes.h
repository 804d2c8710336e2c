#pragma once
#include <mutex>

#include "server/storage/IStorageService.h"
#include "server/storage/ISyncedStorageClient.h"

namespace server {

// Where the content of an object came from.
enum class LoadSource {
  Local = 0,  // this device's file, perhaps merged; Server once a synchronization has found the server's copy equal
  Server = 1,
  DefaultNoServerData = 2,  // the server has no data, or never stores this class
  DefaultUnresolved = 3,    // the server was not asked
  DefaultRemoteFailedOnLoad = 4,
};

// What the storage remembers about an object during its lifetime. Thread-safe.
class StorageObjectNotes {
 public:
  void Record(LoadSource source, LoadStatus status);
  void Replace(LoadSource source);  // keeps the status
  // Replaces the source only if it is DefaultUnresolved or DefaultRemoteFailedOnLoad.
  void ReplaceIfUnresolved(LoadSource source);

  LoadSource Source() const;
  LoadStatus Status() const;
  double SecondsSinceRecorded() const;  // since the source was last set

  // Set for objects that were only fetched as a preview of the server's data.
  struct PreviewOf {
    SyncedStorageObject Row;
    std::string UserId;
  };
  void SetPreview(PreviewOf preview);
  std::optional<PreviewOf> Preview() const;
  std::atomic<bool> IsOfAnotherAccount = false;  // true if it was read with another account's session
  // The value of the counter StorageCore::adoptions when the object last received the server's content. A greater value
  // than at an earlier moment means that the object has received such content since.
  std::atomic<int> Adoption = 0;

  // Set when this copy has received the server's row together with changes of single members that the server requested
  // (OverrideObject): the hash of the agreed version (see StorageAncestorHash) plus only these changes. A row with this
  // hash is no conflict, since another device has applied the same changes. Otherwise empty. Stored in the object's
  // file beside AncestorHash, and guarded by the object's lock.
  std::string AncestorOverrideHash;

  // RememberDefault stores the hash of a new default object. While the object still has that hash, the player has not
  // changed it.
  static void RememberDefault(IStorageObject& object);
  static bool IsUntouchedDefault(IStorageObject& object);

 private:
  void SetSource(LoadSource source);  // call with the lock held
  mutable std::mutex mutex_;
  LoadSource source_ = LoadSource::Local;
  LoadStatus status_ = LoadStatus::Success;
  double recordedAt_ = -1e18;
  std::string hashAsDefault_;
  std::optional<PreviewOf> preview_;
};

}  // namespace server
