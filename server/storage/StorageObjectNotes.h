#pragma once
#include <mutex>

#include "server/storage/IStorageService.h"
#include "server/storage/ISyncedStorageClient.h"

namespace server {

// Where the content of an object came from.
enum class LoadSource {
  Local = 0,                // this device's file, or a merge of this file and the server's copy
  Server = 1,               // the server's copy, or a file that a synchronization has found equal to it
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

  // The server may request changes of single members (OverrideObject), which its row does not contain yet. After the
  // storage has applied them to this object, this is the hash of the server's row with only these changes. If the row
  // has this hash later, another device has uploaded the same changes, which is no conflict. Otherwise empty. Stored in
  // the object's file beside AncestorHash, and guarded by the object's lock.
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
